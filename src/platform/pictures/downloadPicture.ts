import { type BytesResponse, fetchBytes } from '@/platform/http/fetchBytes';
import { retryIfTruncated } from '@/platform/http/truncatedResponses';
import { MAX_PICTURE_BYTES } from './maxPictureBytes';

const TIMEOUT = 30_000;

/** Throws `ResponseTooLarge` for a huge picture, which could come from an attacker. */
export const downloadPicture = (url: string): Promise<BytesResponse> =>
  retryIfTruncated(() => fetchBytes({ url, timeout: TIMEOUT, maxBytes: MAX_PICTURE_BYTES }));
