import { act, fireEvent, screen } from '@testing-library/react-native';
import { Alert } from 'react-native';
import Toast from 'react-native-toast-message';

import type { SimulatedLedger } from '~/devnet/ledger/SimulatedLedger';
import { PIN } from './accounts';
import type { SignerPhone } from './signerPhone';

/** Long, as screens are compiled when they are first opened. Only a failing test waits this long. */
const TIMEOUT = 100_000;

const alert = jest.spyOn(Alert, 'alert');
const toast = jest.spyOn(Toast, 'show');

/** Returns the action once the screen allows it, and undefined until then. */
export type Step = () => (() => unknown) | undefined;

/** Unlike `fireEvent.press`, doesn't wait for the handler, which may itself wait for the user. */
const touch = (element: Parameters<typeof fireEvent>[0]) => fireEvent(element, 'click', {});

const pressByRole =
  (role: string) =>
  (name: string | RegExp): Step =>
  () => {
    const element = screen.queryAllByRole(role, { name, disabled: false }).at(-1);
    return element && (() => touch(element));
  };
export const press = pressByRole('button');
export const choose = pressByRole('radio');

export const fill =
  (label: string | RegExp, text: string): Step =>
  () => {
    const field = screen.queryAllByLabelText(label).find(({ props }) => props.onChangeText);
    if (!field || field.props.editable === false) return undefined;
    return () => fireEvent.changeText(field, text);
  };

export const waitForText =
  (text: string | RegExp): Step =>
  () =>
    screen.queryAllByText(text).length > 0 ? () => {} : undefined;

export const pressInDialog =
  (text: string): Step =>
  () => {
    const button = alert.mock.lastCall?.[2]?.find((offered) => offered.text === text);
    return button && (() => act(async () => button.onPress?.()));
  };

const find = (type: string) => screen.container.queryAll((element) => element.type === type)[0];
const announcements = () => [
  ...alert.mock.calls.map(([title, message]) => `${title}: ${message}`),
  ...toast.mock.calls.map(([{ text1 }]) => `${text1}`),
];

/** Waits for a text on the screen, in a dialog or in a toast. */
export const waitForMessage =
  (words: RegExp): Step =>
  () =>
    announcements().some((text) => words.test(text)) ? () => {} : waitForText(words)();

interface Devices {
  device: SimulatedLedger;
  signerPhone: SignerPhone;
}

/**
 * Runs the steps, each as soon as the screen allows it, and confirms every request for the PIN, the Ledger or the
 * signer phone. Ends after the last step, or when the expected refusal is shown. Returns which confirmations were
 * requested.
 */
export async function runSteps(steps: Step[], { device, signerPhone }: Devices, refusal?: RegExp) {
  alert.mockClear();
  toast.mockClear();
  const authorisedBy = new Set<string>();
  const remaining = [...steps];
  const end = Date.now() + TIMEOUT;
  let response: string | undefined;

  async function authorise(): Promise<boolean> {
    const [code, scanner] = [find('Code'), find('Scanner')];
    if (device.hasPrompt) {
      authorisedBy.add('Ledger');
      device.decide(true);
    } else if (code) {
      authorisedBy.add('signer phone');
      await act(async () => void (response = await signerPhone.signRequest(code.props.data)));
      await touch(screen.getByLabelText('Scan Response'));
    } else if (scanner && response) {
      await act(async () => scanner.props.onScan(response, () => {}));
      response = undefined;
    } else if (screen.queryByLabelText('0 of 6 digits entered')) {
      authorisedBy.add('PIN');
      for (const digit of PIN) await touch(screen.getByLabelText(digit));
    } else return false;
    return true;
  }

  while (Date.now() < end) {
    if (!(await authorise())) {
      const step = remaining[0]?.();
      if (step) {
        remaining.shift();
        await step();
        continue;
      }
      if (remaining.length === 0 || (refusal && waitForMessage(refusal)()))
        return [...authorisedBy];
    }
    await act(() => new Promise((resolve) => setTimeout(resolve, 40)));
  }
  const shown = screen.queryAllByText(/./).map(({ children }) => children.join(''));
  throw new Error(
    `Stuck before step ${steps.length - remaining.length + 1}, asked by [${[...authorisedBy]}]:\n` +
      [...announcements(), ...shown].join(' | '),
  );
}
