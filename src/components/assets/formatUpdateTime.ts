/** Includes the date, unless it is today. */
export function formatUpdateTime(timestamp: number): string {
  const date = new Date(timestamp);
  const isToday = date.toDateString() === new Date().toDateString();
  const day = isToday ? undefined : 'medium';
  return date.toLocaleString(undefined, { dateStyle: day, timeStyle: 'short' });
}
