/*
 * Delivers notifications to browsers over WebSockets and shows those already sent, newest entries
 * of `push.sent` first. A device socket registers its origin and a receiver with the shared `push`
 * service. The page later uses that origin to link each notification to the app it was for.
 */
import type { SentNotification } from '../backend/PushService.ts';
import { HttpError, Reply } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import type { World } from '../world.ts';

const escaped = (text = '') => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const page = (entries: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Notifications</title>
<style>
  body { font: 15px system-ui; background: #111827; color: #f9fafb; max-width: 420px; margin: auto; padding: 16px }
  a { display: block; margin: 8px 0; padding: 12px 16px; border-radius: 14px; background: #374151; color: inherit; text-decoration: none }
  b { display: block }
</style>
<h1>Notifications</h1>
${entries || '<p>Nothing has been pushed yet.</p>'}`;

/** The push service for the app in a browser, and a page with all notifications. */
export function pushRoutes({ backend: { push } }: World): Routes {
  const entry = ({ id, token, title, body }: SentNotification) => {
    // If no origin is known for the token, the link is relative to the server that shows the page.
    const link = `${push.apps.get(token) ?? ''}/?notification=${id}`;
    return `<a href="${escaped(link)}"><b>${escaped(title)}</b> ${escaped(body)}</a>`;
  };
  return {
    'WS /push/devices/:token'(socket, { params, headers }) {
      // A later connection with the same token replaces the origin. Clients without this header
      // leave it as it was.
      if (headers.origin) push.apps.set(params.token!, String(headers.origin));
      const receive = (notification: SentNotification) => {
        if (notification.token === params.token) socket.send(JSON.stringify(notification));
      };
      // Receivers see notifications for other devices too, hence the token check above. Removal
      // needs this same function object, and without it closed sockets would stay in the set.
      push.receivers.add(receive);
      socket.on('close', () => push.receivers.delete(receive));
    },
    'GET /push': () =>
      new Reply(200, page(push.sent.map(entry).reverse().join('\n')), {
        'Content-Type': 'text/html; charset=utf-8',
      }),
    'GET /push/notifications/:id'({ params }) {
      const notification = push.sent.find(({ id }) => id === params.id);
      if (!notification) throw new HttpError(404, 'There is no such notification');
      return notification;
    },
  };
}
