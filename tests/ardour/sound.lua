-- One channel of sound, and what can be measured in it. Times are in seconds.
local Sound = {}
Sound.__index = Sound

-- The left side of a stereo WAV file of floats.
function Sound.from_file (path)
    local file = assert (io.open (path, "rb"))
    local bytes = file:read ("a")
    file:close ()
    local sound = { rate = string.unpack ("<I4", bytes, bytes:find ("fmt ", 1, true) + 12) }
    local size, first = string.unpack ("<I4", bytes, bytes:find ("data", 1, true) + 4)
    for i = 1, size // 8 do sound[i] = string.unpack ("<f", bytes, first + 8 * (i - 1)) end
    return setmetatable (sound, Sound)
end

-- The left side of a recording, from the beginning of the song.
function Sound.from_region (region, rate)
    local length, position = region:length ():samples (), region:position ():samples ()
    local memory = ARDOUR.DSP.DspShm (length)
    region:to_audioregion ():to_readable ():read (memory:to_float (0), 0, length, 0)
    local sound, samples = { rate = rate }, memory:to_float (0):array ()
    for i = 1, position + length do sound[i] = i > position and samples[i - position] or 0 end
    return setmetatable (sound, Sound)
end

function Sound:index (time) return math.floor (time * self.rate) + 1 end

-- The mean level in dB.
function Sound:level (from, to)
    local first, last, sum = self:index (from), self:index (to) - 1, 1e-20
    for i = first, last do sum = sum + self[i] ^ 2 end
    return 10 * math.log (sum / (last - first + 1), 10)
end

-- When it first passes -46 dB.
function Sound:onset (from)
    for i = self:index (from), #self do
        if math.abs (self[i]) > 0.005 then return (i - 1) / self.rate end
    end
    return math.huge
end

-- Its first seconds with little but the lowest partials.
function Sound:dulled (length)
    local dull, share, once, twice = setmetatable ({ rate = self.rate }, Sound), 2 * math.pi * 100 / self.rate, 0, 0
    for i = 1, self:index (length) do
        once = once + share * (self[i] - once)
        twice = twice + share * (once - twice)
        dull[i] = twice
    end
    return dull
end

-- The pitch as a MIDI note with a fraction: the shortest shift at which the wave meets itself again. The upper partials
-- of a stiff string are sharp, and don't count.
function Sound:pitch (time)
    local wave, first, gaps, total = self:dulled (time + 0.1), self:index (time), {}, 0
    for shift = 1, self.rate // 40 do
        local gap = 0
        for i = first, first + self.rate // 20 do gap = gap + (wave[i] - wave[i + shift]) ^ 2 end
        gaps[shift], total = gap, total + gap
        local before, dip = gaps[shift - 2], gaps[shift - 1]
        if before and dip < gap and dip < 0.05 * total / shift then
            local period = shift - 1 + (before - gap) / (2 * (before - 2 * dip + gap))
            return 69 + 12 * math.log (self.rate / period / 440, 2)
        end
    end
    return 0
end

-- What is left when the other sound is subtracted, in dB against this one.
function Sound:difference (other, length)
    local rest = setmetatable ({ rate = self.rate }, Sound)
    for i = 1, self:index (length) do rest[i] = self[i] - other[i] end
    return rest:level (0, length) - self:level (0, length)
end

return Sound
