import { onForeground } from './foreground';

/** Called once, after the first screen has rendered. */
export function prepareFormatters(): void {
  new Intl.NumberFormat(); // creating the first formatter is slow: now it doesn't delay the first amounts on screen
  onForeground(noticeTimeZone);
}

const DAY = 86_400_000;

/**
 * The phones' JavaScript engine remembers the time zone's offsets in the last 32 periods that it has looked up, and asks the
 * phone only about others. A hundred others make it forget those that the app needs, so that it notices a journey.
 */
function noticeTimeZone(): void {
  for (let day = 0; day < 6000; day += 60) new Date(day * DAY).getTimezoneOffset();
  new Date().getTimezoneOffset(); // the first answer may still be wrong, as in Kaliningrad, which had Moscow's time then
}
