import { taskQueue } from '@/utils/async/taskQueue';

/**
 * Everything in this folder that reads a store and then writes it runs in this queue, one task after another, so that
 * no write is based on outdated data. A task must not wait for the user or for another task of this queue.
 */
export const runExclusive = taskQueue();
