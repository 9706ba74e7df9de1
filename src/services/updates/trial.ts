import { appStorage } from '@/platform/storage/appStorage';
import { updateService } from '@/platform/updates/updateService';
import { parseJson } from '@/utils/json/parseJson';

/** Of the running update: how often its start was given up, or that it needs no trial any more. */
interface Trial {
  id: string;
  givenUp: number;
}

const KEY = '@update/trial';

/** A little less than the native side allows (`config/updates.js`): after that a failure would only end the app. */
const TRIAL_TIME = 50_000;

/** Right after an installation the first failure ends the app, and only the next start brings the update before. */
const ATTEMPTS = 2;

const startedAt = Date.now();
const isOnTrial = () => Date.now() - startedAt < TRIAL_TIME;

async function readTrial(id: string): Promise<Trial> {
  const trial = parseJson<Trial>(await appStorage.getItem(KEY));
  return trial?.id === id ? trial : { id, givenUp: 0 };
}

const writeTrial = (trial: Trial) => appStorage.setItem(KEY, JSON.stringify(trial));

let hasFailed = false;

/** An update whose first start ends on the error page is given up, so that the one before it comes back. */
export async function endTrialAsFailed(cause: unknown): Promise<void> {
  hasFailed = true;
  const update = updateService.running();
  if (!update || !isOnTrial()) return;
  const { id, givenUp } = await readTrial(update.id);
  if (givenUp >= ATTEMPTS) return;
  await writeTrial({ id, givenUp: givenUp + 1 }); // first, or a phone that can't go back would never get further
  updateService.giveUp(cause);
}

/** Once an update has run well for a while, its later failures are no reason to go back. */
export function watchTrial(): void {
  const update = updateService.running();
  if (!update) return;
  setTimeout(() => {
    if (hasFailed) return;
    writeTrial({ id: update.id, givenUp: ATTEMPTS }).catch((error) =>
      console.warn('Failed to note that an update is good:', error),
    );
  }, TRIAL_TIME);
}
