import { HttpError, Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import type { AppName, Button } from '../ledger/SoftwareLedger.ts';
import { ledgerPage } from '../ledger/page.ts';
import type { World } from '../world.ts';

interface Switches {
  isOn?: boolean;
  isLocked?: boolean;
  isAnswering?: boolean;
  app?: AppName;
  /** Ends the connection, in the middle of a question if there is one */
  breakLine?: boolean;
  /** Answers the question on the display */
  decide?: 'approve' | 'reject';
}

/** The Ledger: a page to hold it in one's hand, switches for its troubles, and a line for the wallet. */
export function ledgerRoutes({ ledger }: World): Routes {
  const state = () => {
    const { isOn, isLocked, isAnswering, app, isAsking, screen } = ledger;
    const { title, text, press } = screen;
    return { isOn, isLocked, isAnswering, app, isAsking, title, text, isAction: !!press };
  };

  const turn = ({ isOn, isLocked, isAnswering, app, breakLine, decide }: Switches) => {
    if (isLocked !== undefined) ledger.isLocked = isLocked;
    if (isAnswering !== undefined) ledger.isAnswering = isAnswering;
    if (app !== undefined) ledger.open(app);
    if (isOn !== undefined) ledger.isOn = isOn;
    if (breakLine) ledger.breakLines();
    if (decide) ledger.decide(decide === 'approve');
  };

  /** Runs what a person does with the device, and gives what it shows then. */
  const hand =
    <Body>(act: (body: Body) => void) =>
    (request: Request) => {
      try {
        act(request.json<Body>());
      } catch (error) {
        throw new HttpError(400, (error as Error).message);
      }
      return state();
    };

  return {
    'GET /ledger': () => new Reply(200, ledgerPage, { 'Content-Type': 'text/html' }),
    'GET /ledger/state': state,
    'POST /ledger/press': hand<{ button: Button }>(({ button }) => ledger.press(button)),
    'POST /control/ledger': hand<Switches>(turn),
    'WS /ledger/presence'(socket) {
      socket.on(
        'close',
        ledger.watch((isOn) => socket.send(isOn ? 'on' : 'off')),
      );
    },
    'WS /ledger/line'(socket) {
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
