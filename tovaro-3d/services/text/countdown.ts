const two = (n: number) => String(n).padStart(2, '0');

/** Minutes without end, and seconds: "75:04". */
export const minutes = (seconds: number): string => `${Math.floor(seconds / 60)}:${two(seconds % 60)}`;

/** A countdown as hours, minutes and seconds. */
export function hms(ms: number): string {
  const s = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(s / 3600)}:${two(Math.floor(s / 60) % 60)}:${two(s % 60)}`;
}

/** "1:05h", and below an hour "4:07". */
export function shortCountdown(ms: number): string {
  const s = Math.max(0, Math.floor(ms / 1000));
  return s < 3600 ? minutes(s) : `${Math.floor(s / 3600)}:${two(Math.floor(s / 60) % 60)}h`;
}

const thaiTime = new Intl.DateTimeFormat('en-GB', { timeZone: 'Asia/Bangkok', hour: '2-digit', minute: '2-digit' });

/** A moment as the players' clocks show it, such as "14:05". */
export const clockTime = (ms: number | Date): string => thaiTime.format(ms);
