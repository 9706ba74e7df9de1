/*
 * Serves the latest update manifest and the allow-list, and lets a page or a test change both
 * through one control route. The buttons of the page post a `Change` as JSON and then reload, so
 * the text shows the new state.
 */
import { Reply } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import type { UpdateFlaw } from '../Updates.ts';
import type { World } from '../world.ts';
import { page } from './pages.ts';

interface Change {
  publish?: 'good' | UpdateFlaw;
  /** An id, or true for the latest update */
  revoke?: string | true;
}

const buttons: [string, Change][] = [
  ['Publish an update', { publish: 'good' }],
  ['Publish one that is not listed', { publish: 'unlisted' }],
  ['Publish one with an invalid signature', { publish: 'forged' }],
  ['Revoke the latest', { revoke: true }],
];

/**
 * JSON puts its strings in double quotes, so the attribute uses single quotes, and a change must
 * not contain any. In the handler, `value` is the button's own value.
 */
const button = ([label, change]: [string, Change]) =>
  `<p><button value='${JSON.stringify(change)}'
    onclick="fetch('/control/updates', { method: 'POST', body: value }).then(() => location.reload())"
  >${label}</button>`;

/** Signed manifests for the browser build, the allow-list, and a page to publish and revoke updates. */
export const updateRoutes = ({ updates }: World): Routes => ({
  'GET /updates/manifest': () => updates.latest ?? new Reply(204, ''),
  'GET /site/valid_app_updates.json': () => updates.allowList,
  'GET /updates': () =>
    page(
      'Updates',
      `Served: ${updates.latest?.manifest ?? 'none'}. Allow-list: ${JSON.stringify(updates.allowList)}. ` +
        'The app keeps the list for five minutes, but asks again before it installs.',
      buttons.map(button).join(''),
    ),
  'POST /control/updates': (request) => {
    const { publish, revoke } = request.json<Change>();
    // "good" is passed as undefined, meaning no flaw. Without `publish`, the returned id is
    // undefined.
    const id = publish && updates.publish(publish === 'good' ? undefined : publish);
    // Revoking comes second, so one request can do both.
    if (revoke) updates.revoke(revoke === true ? undefined : revoke);
    return { id };
  },
});
