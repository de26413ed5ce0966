@echo off
rem What ./run does on Linux once the plug-in is there. Starting it again does no harm.
title Norx Guitar
if not exist "%~dp0Programs" echo Copy the whole folder out of the ZIP file, then start "Set up" there.& pause& exit /b
"%~dp0Programs\norx_setup" && "%~dp0Programs\norx_library" && echo Norx Guitar is ready.
pause
