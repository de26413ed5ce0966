-- Work on a song in Ardour: song.lua TASK FOLDER [FORMAT]. The script "run" beside it starts a process for each task.
local task, folder = arg[1], arg[2]
local format = ({ VST3 = ARDOUR.PluginType.VST3, VST2 = ARDOUR.PluginType.LXVST })[arg[3]]
local Sound = dofile ("tests/ardour/sound.lua")
local api = ARDOUR.LuaAPI

-- A note is its key, its beginning and its length in beats; a beat lasts half a second.
local melody = { { 45, 1, 1 }, { 57, 3, 1 }, { 62, 5, 1 } }
local drone = { { 50, 8, 40 } }

local backend = AudioEngine:set_backend ("None (Dummy)", "", "")
backend:set_driver ("Normal Speed")
backend:set_device_name ("Silence")
backend:set_buffer_size (512)

local failures = 0
local function expect (what, value, low, high)
    local good = value >= low and value <= high
    print (string.format ("%-6s %s: %.4g (%g to %g)", good and "ok" or "FAILED", what, value, low, high))
    failures = failures + (good and 0 or 1)
end

local function expect_melody (what, sound, shifts)
    for i, note in ipairs (melody) do
        local name, time = what .. ", key " .. note[1], note[2] / 2
        expect (name .. ", ms late", 1000 * (sound:onset (time - 0.1) - time), 0, 20)
        expect (name .. ", cents off", 100 * (sound:pitch (time + 0.25) - note[1] - shifts[i]), -10, 10)
        expect (name .. ", dB", sound:level (time, time + 0.5), -50, -3)
    end
end

local function wait_until (what, condition)
    for _ = 1, 2000 do
        if condition () then return end
        sleep (0.01)
    end
    error ("waited in vain until " .. what)
end

-- The threads of this process that aren't among the known ones: how many, and which.
local function new_threads (known)
    local list, threads, count = io.popen ("ls /proc/$PPID/task"), {}, 0
    for id in list:lines () do
        if not known[id] then threads[id], count = true, count + 1 end
    end
    list:close ()
    return count, threads
end

--==== the guitar
-- No host can ask whether the samples are loaded, and a trial note would move the takes on. But the thread that loads
-- them is running or waiting for the disk until it is done, however busy the machine is; the others mostly sleep.
local function wait_for_samples ()
    local idle = 0
    wait_until ("the samples are loaded", function ()
        if not os.execute ("grep -qs '^State:.[RD]' /proc/$PPID/task/*/status") then idle = idle + 1 end
        return idle == 20
    end)
end

local function instrument (name) return Session:route_by_name (name):the_instrument () end

local function parameter (guitar, name)
    local plugin = instrument (guitar):to_insert ():plugin (0)
    for index = 0, plugin:parameter_count () - 1 do
        if plugin:parameter_label (index) == name then return index end
    end
    error ("no parameter " .. name)
end

-- Hosts know every parameter as a position between 0 and 1.
local function set (guitar, name, position)
    assert (api.set_processor_param (instrument (guitar), parameter (guitar, name), position))
    sleep (0.1)                             -- the guitar learns of it with the next block
end

local function get (guitar, name) return (api.get_processor_param (instrument (guitar), parameter (guitar, name))) end

local function add_guitar (name, notes)
    local midi = ARDOUR.ChanCount (ARDOUR.DataType ("midi"), 1)
    local track = Session:new_midi_track (midi, midi, true, ARDOUR.PluginInfo (), nil, nil, 1, name,
                                          ARDOUR.PresentationInfo.max_order, ARDOUR.TrackMode.Normal, true):front ()
    -- Without the window, an empty region can be had only by bouncing.
    local region = track:bounce_range (0, 30 * 48000, ARDOUR.InterThreadInfo (), api.nil_proc (), false, name)
    local model = region:to_midiregion ():midi_source (0):model ()
    local edit = model:new_note_diff_command ("notes")
    for _, note in ipairs (notes) do
        edit:add (api.new_noteptr (0, Temporal.Beats (note[2], 0), Temporal.Beats (note[3], 0), note[1], 100))
    end
    model:apply_diff_command_as_commit (Session, edit)
    track:playlist ():add_region (region, Temporal.timepos_t (0), 1, false)
    assert (track:add_processor_by_index (api.new_plugin (Session, "Norx Guitar", format, ""), 0, nil, true) == 0)
    set (name, "FX-Bypassed", 0)            -- the rack's switch: off, for silence between the notes
    wait_for_samples ()
end

--==== hearing it
local function seconds () return Session:transport_sample () / Session:nominal_sample_rate () end

local function locate (time)
    Session:request_locate (time * Session:nominal_sample_rate (), false, ARDOUR.LocateTransportDisposition.MustStop,
                            ARDOUR.TransportRequestSource.TRS_UI)
    wait_until ("the song is at its place", function () return Session:transport_stopped () and seconds () == time end)
end

local function roll_to (time)
    Session:request_roll (ARDOUR.TransportRequestSource.TRS_UI)
    wait_until ("the song has played", function () return seconds () >= time end)
end

local function stop ()
    Session:request_stop (false, false, ARDOUR.TransportRequestSource.TRS_UI)
    wait_until ("the song has stopped", function () return Session:transport_stopped () end)
end

-- The loudest sample of the next 0.2 seconds, in dB.
local function peak (guitar)
    local meter = Session:route_by_name (guitar):peak_meter ()
    meter:reset_max ()
    sleep (0.2)
    return meter:meter_level (1, ARDOUR.MeterType.MeterMaxPeak)     -- 0 is its MIDI
end

-- The lead guitar in real time, recorded on a track; `meanwhile` is called while it plays.
local function record (meanwhile)
    local tape = Session:new_audio_track (1, 1, nil, 1, "Tape", ARDOUR.PresentationInfo.max_order,
                                          ARDOUR.TrackMode.Normal, false):front ()
    tape:mute_control ():set_value (1, PBD.GroupControlDisposition.NoGroup)
    tape:input ():audio (0):connect (Session:route_by_name ("Lead"):output ():audio (0):name ())
    tape:rec_enable_control ():set_value (1, PBD.GroupControlDisposition.NoGroup)
    locate (0)
    Session:maybe_enable_record (false)
    if meanwhile then meanwhile () end
    roll_to (3.6)
    stop ()
    wait_until ("the take is stored", function () return tape:playlist ():n_regions () > 0 end)
    tape:rec_enable_control ():set_value (0, PBD.GroupControlDisposition.NoGroup)
    return Sound.from_region (tape:playlist ():region_list ():table ()[1], Session:nominal_sample_rate ())
end

-- What "Bounce" in the window's menu makes of the first three seconds.
local function bounce (guitar)
    local track, rate = Session:route_by_name (guitar):to_track (), Session:nominal_sample_rate ()
    return Sound.from_region (track:bounce_range (0, 3 * rate, ARDOUR.InterThreadInfo (), track:main_outs (), false,
                                                  "Bounce"), rate)
end

-- Saves the song and has another process open and export it. Now and then an export damages the heap of Ardour 7.3,
-- with its own synthesizer too: such a process is started again. (Its own export program is no way out: it may hang, or
-- send no notes.)
local function export ()
    assert (Session:save_state ("", false, false, false, false, false) == 0)
    local command = "timeout 240 $ARDOUR-lua tests/ardour/song.lua export '%s' >build/ardour.log 2>&1"
    for _ = 1, 5 do
        local done, how, code = os.execute (command:format (folder))
        if done then return Sound.from_file (folder .. "/song.wav") end
        if how == "exit" and code < 128 then break end
        print ("       (the exporting process crashed)")
    end
    error ("the export failed: see build/ardour.log")
end

local function open_song ()
    assert (load_session (folder, "song"))
    wait_for_samples ()
end

--==== the processes
local tasks = {}
local knobs = { ["M-Master Vol"] = 0.3, ["AMP-JC120-Treble"] = 0.9, ["FX-Comp-Ratio"] = 0.5, ["M-Capo"] = 2 / 11 }

function tasks.export ()
    assert (load_session (folder, "song"))  -- and at once: the guitar has to wait for its samples
    os.remove (folder .. "/song.wav")
    local job = Session:simple_export ()
    job:set_name ("song")
    job:set_folder (folder)
    job:set_range (0, 4 * Session:nominal_sample_rate ())
    assert (job:set_preset ("00000000-0000-4000-8000-000000000001") and job:check_outputs () and job:run_export ())
    sleep (0.3)                             -- Ardour's threads tidy up after it
    job = nil
    collectgarbage ()                       -- it must go before its song does
    close_session ()
end

function tasks.first_day ()
    assert (create_session (folder, "song", 48000))
    local info = api.new_plugin_info ("Norx Guitar", format)
    assert (not info:isnil () and info:is_instrument () and info.creator == "Vantrel", "not found as an instrument")
    add_guitar ("Lead", melody)

    local live = record ()
    local plain = export ()
    expect_melody ("live", live, { 0, 0, 0 })
    expect ("export against live, dB", plain:difference (live, 3.5), -math.huge, -80)

    expect_melody ("while the buffer size changes", record (function ()
        for second, frames in ipairs { 2048, 128, 512 } do
            roll_to (second - 0.9)
            assert (AudioEngine:set_buffer_size (frames) == 0)
            wait_until ("the buffer has its size", function () return Session:get_block_size () == frames end)
        end
    end), { 0, 0, 0 })

    set ("Lead", "AMP-Enabled", 0)
    local direct = export ()
    expect_melody ("without the amplifier", direct, { 0, 0, 0 })
    expect ("without the amplifier against with it, dB", plain:difference (direct, 3.5), -10, 20)
    set ("Lead", "AMP-Enabled", 1)
    set ("Lead", "FX-Bypassed", 1)
    expect ("between the notes, dB", plain:level (1.3, 1.5), -math.huge, -80)
    expect ("there with the rack's reverb, dB", export ():level (1.3, 1.5), -60, -30)
    set ("Lead", "FX-Bypassed", 0)

    -- A preset that Ardour saves itself.
    local guitar = instrument ("Lead"):to_insert ():plugin (0)
    set ("Lead", "M-Capo", 5 / 11)
    assert (guitar:save_preset ("Fifth fret").valid)
    set ("Lead", "M-Capo", 0)
    assert (guitar:load_preset (guitar:preset_by_label ("Fifth fret")))
    wait_until ("the preset is there", function () return math.abs (get ("Lead", "M-Capo") - 5 / 11) < 0.001 end)
    wait_for_samples ()
    expect_melody ("with a preset", record (), { 5, 5, 5 })
    set ("Lead", "M-Capo", 0)

    add_guitar ("Drone", drone)
    locate (3.5)
    roll_to (4.2)
    expect ("the second guitar holds a note, dB", peak ("Drone"), -45, 0)
    expect ("the first is silent meanwhile, dB", peak ("Lead"), -math.huge, -80)
    stop ()
    sleep (1)
    expect ("a second after stopping in that note, dB", peak ("Drone"), -math.huge, -80)

    -- The plug-in says that it can be bypassed, so Ardour may leave that to it.
    instrument ("Drone"):to_insert ():enable (false)
    locate (3.5)
    roll_to (4.2)
    expect ("bypassed, dB", peak ("Drone"), -math.huge, -80)
    stop ()
    instrument ("Drone"):to_insert ():enable (true)

    -- What the second day must find: a whole tone's bend in the last note, a capo, turned knobs.
    local bend = parameter ("Lead", "M-Pitch Bend")
    local _, curve = api.plugin_automation (instrument ("Lead"), bend)
    for _, point in ipairs { { 0, 0.5 }, { 5.1, 0.5 }, { 5.3, 1 }, { 6.5, 1 }, { 6.6, 0.5 } } do
        curve:add (Temporal.timepos_t.from_ticks (math.floor (point[1] * 1920)), point[2], false, true)
    end
    instrument ("Lead"):to_automatable ()
        :automation_control (Evoral.Parameter (ARDOUR.AutomationType.PluginAutomation, 0, bend), false)
        :set_automation_state (ARDOUR.AutoState.Play)
    for name, position in pairs (knobs) do set ("Lead", name, position) end
    export ()
    close_session ()
end

function tasks.second_day ()
    assert (load_session (folder, "song"))
    expect ("bounced right after opening against yesterday's export, dB",
            Sound.from_file (folder .. "/song.wav"):difference (bounce ("Lead"), 2.4), -math.huge, -80)
    collectgarbage ()                       -- Lua holds on to what it has touched
    close_session ()

    open_song ()
    for name, position in pairs (knobs) do
        expect ("restored " .. name, get ("Lead", name), position - 0.001, position + 0.001)
    end
    expect ("the other guitar keeps its own capo", get ("Drone", "M-Capo"), 0, 0)
    expect ("live against yesterday's export, dB", Sound.from_file (folder .. "/song.wav"):difference (record (), 3.5),
            -math.huge, -80)
    close_session ()

    -- Ardour would convert between song and sound card; the guitar gets another rate only when the song does.
    for _, rate in ipairs { 44100, 96000 } do
        local song = api.file_get_contents (folder .. "/song.ardour")
        local file = assert (io.open (folder .. "/song.ardour", "w"))
        file:write ((song:gsub ('sample%-rate="%d+"', 'sample-rate="' .. rate .. '"', 1)))
        file:close ()
        open_song ()
        assert (Session:nominal_sample_rate () == rate and backend:sample_rate () == rate)
        expect_melody ("at " .. rate .. " Hz", record (), { 2, 2, 4 })
        close_session ()
    end
end

function tasks.removal ()
    assert (create_session (folder .. "-other", "other", 48000))
    sleep (1)
    local _, ardours_own = new_threads ({})
    for _, name in ipairs { "Lead", "Drone" } do add_guitar (name, drone) end
    locate (3.5)
    roll_to (4.2)
    expect ("threads of two guitars", new_threads (ardours_own), 1, 20)
    for _, name in ipairs { "Lead", "Drone" } do
        assert (Session:route_by_name (name):remove_processor (instrument (name), nil, true) == 0)
    end
    collectgarbage ()                       -- Lua holds on to what it has touched
    roll_to (5.2)
    expect ("threads left when they were removed in mid-note", new_threads (ardours_own), 0, 0)
    close_session ()
end

tasks[task] ()
assert (failures == 0, failures .. " checks failed")
