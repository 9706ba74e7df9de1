/** The time alone for today's values, else the day as well. */
export function formatUpdateTime(timestamp: number): string {
  const date = new Date(timestamp);
  const isToday = date.toDateString() === new Date().toDateString();
  const day = isToday ? undefined : 'medium';
  return date.toLocaleString(undefined, { dateStyle: day, timeStyle: 'short' });
}
