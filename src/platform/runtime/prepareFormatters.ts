import { onForeground } from './foreground';

/** Called once, after the first screen has rendered. */
export function prepareFormatters(): void {
  new Intl.NumberFormat(); // creating the first formatter is slow: now it doesn't delay the first amounts on screen
  onForeground(noticeTimeZone);
}

/**
 * The phones' JavaScript engine keeps the time zone's offset for all times between those that it has looked up. So it only
 * notices that somebody has travelled when it needs the offset of another time.
 */
const noticeTimeZone = () => void new Date(Math.random() * 2 ** 41).getTimezoneOffset();
