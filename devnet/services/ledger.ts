/*
 * Puts one simulated Ledger device behind HTTP and WebSocket routes. The page and the test
 * controls act on the same `ledger` object, and both POST routes go through `handler`, which
 * answers with the state left by the action. Each socket ties a registration with the device to
 * its own lifetime: one reports on and off, the other passes messages to `exchange` and sends back
 * the result.
 */
import { HttpError, Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import type { AppName, Button } from '../ledger/SimulatedLedger.ts';
import { ledgerPage } from '../ledger/page.ts';
import type { World } from '../world.ts';

interface LedgerControls {
  isOn?: boolean;
  isLocked?: boolean;
  isResponsive?: boolean;
  app?: AppName;
  /** Ends the connection, even during a prompt */
  disconnect?: boolean;
  /** Answers the prompt on the display */
  decide?: 'approve' | 'reject';
}

/** The simulated Ledger: a page with its display and buttons, controls for tests, and the wallet's connection. */
export function ledgerRoutes({ ledger }: World): Routes {
  const state = () => {
    const { isOn, isLocked, isResponsive, app, hasPrompt, screen } = ledger;
    const { title, text, press } = screen;
    return { isOn, isLocked, isResponsive, app, hasPrompt, title, text, isAction: !!press };
  };

  const applyControls = ({
    isOn,
    isLocked,
    isResponsive,
    app,
    disconnect,
    decide,
  }: LedgerControls) => {
    // Compares with undefined because false is a real setting: `{ isLocked: false }` unlocks,
    // while a missing field changes nothing.
    if (isLocked !== undefined) ledger.isLocked = isLocked;
    if (isResponsive !== undefined) ledger.isResponsive = isResponsive;
    if (app !== undefined) ledger.open(app);
    if (isOn !== undefined) ledger.isOn = isOn;
    if (disconnect) ledger.disconnectAll();
    if (decide) ledger.decide(decide === 'approve');
  };

  /** Runs an action on the device, and responds with its new state. */
  const handler =
    <Body>(act: (body: Body) => void) =>
    (request: Request) => {
      try {
        // Whatever reading the body or the action throws synchronously becomes a 400 with its
        // message.
        act(request.json<Body>());
      } catch (error) {
        throw new HttpError(400, (error as Error).message);
      }
      return state();
    };

  return {
    'GET /ledger': () => new Reply(200, ledgerPage, { 'Content-Type': 'text/html' }),
    'GET /ledger/state': state,
    'POST /ledger/press': handler<{ button: Button }>(({ button }) => ledger.press(button)),
    'POST /control/ledger': handler<LedgerControls>(applyControls),
    'WS /ledger/presence'(socket) {
      // `watch` is called right away. What it returns becomes the close listener.
      socket.on(
        'close',
        ledger.watch((isOn) => socket.send(isOn ? 'on' : 'off')),
      );
    },
    'WS /ledger/line'(socket) {
      // A device that is off closes the socket without the greeting. The greeting comes last, when
      // the listeners are in place.
      if (!ledger.isOn) return socket.close();
      socket.on(
        'close',
        ledger.connect(() => socket.close()),
      );
      socket.on('message', async (command: Buffer) => socket.send(await ledger.exchange(command)));
      socket.send('here');
    },
  };
}
