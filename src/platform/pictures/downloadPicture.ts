import { type BytesAnswer, fetchBytes } from '@/platform/http/fetchBytes';
import { retryIfTruncated } from '@/platform/http/wholeAnswers';
import { MAX_PICTURE_BYTES } from './maxPictureBytes';

const TIME_LIMIT = 30_000;

/** A picture that a stranger may have chosen: fails once it turns out to be too large. */
export const downloadPicture = (url: string): Promise<BytesAnswer> =>
  retryIfTruncated(() => fetchBytes({ url, timeout: TIME_LIMIT, most: MAX_PICTURE_BYTES }));
