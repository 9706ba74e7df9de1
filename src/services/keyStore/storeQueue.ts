import { taskQueue } from '@/utils/async/taskQueue';

/**
 * Everything in this folder that reads and then writes a store runs in here, one task after another, so
 * that no write rests on something read before another one. A task never waits for the user, nor for
 * another task of this queue.
 */
export const runExclusive = taskQueue();
