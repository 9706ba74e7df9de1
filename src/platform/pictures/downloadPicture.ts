import { type BytesAnswer, fetchBytes } from '@/platform/http/fetchBytes';
import { untilWhole } from '@/platform/http/wholeAnswers';
import { MOST_PICTURE_BYTES } from './mostBytes';

const TIME_LIMIT = 30_000;

/** A picture that a stranger may have chosen: fails once it turns out to be too large. */
export const downloadPicture = (url: string): Promise<BytesAnswer> =>
  untilWhole(() => fetchBytes({ url, timeout: TIME_LIMIT, most: MOST_PICTURE_BYTES }));
