// Mesa unloads its driver when the display closes. What the driver's own variables held would then look like a leak,
// and have no name by which leaks.txt could excuse it.
#ifdef __SANITIZE_ADDRESS__
extern "C" __attribute__ ((visibility ("default"))) int dlclose (void*) { return 0; }
#endif
