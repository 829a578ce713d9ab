/**
 * Cuts a duration into whole units and picks which to show by its size. Both forms start from the
 * same totals, each counted from zero and not as a remainder, so the pickers take the remainders
 * themselves. Units that come out as 0 are left out of the text.
 */
const secondsPerYear = 365.2425 * 24 * 60 * 60;

/**
 * Writes a duration in milliseconds as precisely as it matters for its length, or in full.
 *
 *     formatDuration(11_105_000) // "3h5m"
 *     formatDuration(11_105_000, false) // "3h 5m"
 */
export const formatDuration = (milliseconds: number, compact = true): string => {
  const seconds = Math.floor(milliseconds / 1_000);

  // Up to here both forms agree; negative durations end as "0s".
  if (seconds < 120) {
    return `${Math.max(seconds, 0)}s`;
  }

  return Object.entries(compact ? roughParts(seconds) : fullParts(seconds))
    .filter(([, count]) => count > 0)
    .map(([unit, count]) => `${count}${unit}`)
    .join(compact ? "" : " ");
};

const roughParts = (seconds: number): Record<string, number> => {
  const { minutes, hours, days, years } = wholeUnits(seconds);

  // The order matters: each limit relies on the shorter durations having returned already. 11,105
  // seconds are 185 minutes, past the 180, and 3 hours, so they give 3h and 5m.
  if (minutes < 10) return { m: minutes, s: seconds % 60 };
  if (minutes < 180) return { m: minutes };
  if (hours < 8) return { h: hours, m: minutes % 60 };
  if (hours < 48) return { h: hours };
  if (days < 8) return { d: days, h: hours % 24 };
  if (years < 2) return { d: days };
  // Years are counted with 365.2425 days but taken off with 365, so the rest can't be negative:
  // 731 days leave 1.
  if (years < 8) return { y: years, d: days - 365 * years };
  return { y: years };
};

const fullParts = (seconds: number): Record<string, number> => {
  const { minutes, hours, days, years } = wholeUnits(seconds);

  if (minutes < 180) return { m: minutes, s: seconds % 60 };
  if (hours < 48) return { h: hours, m: minutes % 60 };
  if (years < 2) return { d: days, h: hours % 24, m: minutes % 60 };
  return { y: years, d: days - 365 * years, h: hours % 24, m: minutes % 60 };
};

const wholeUnits = (seconds: number) => {
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);

  return { minutes, hours, days, years: Math.floor(seconds / secondsPerYear) };
};
