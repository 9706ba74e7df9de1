import { act, fireEvent, screen } from '@testing-library/react-native';
import { Alert } from 'react-native';
import Toast from 'react-native-toast-message';

import type { SimulatedLedger } from '~/devnet/ledger/SimulatedLedger';
import { PIN } from './accounts';
import type { SignerPhone } from './signerPhone';

/** Only a failing test waits this long. Screens are compiled when they are first opened. */
const PATIENCE = 100_000;

const alert = jest.spyOn(Alert, 'alert');
const toast = jest.spyOn(Toast, 'show');

/** Gives what does it, as soon as the screen allows that. */
export type Step = () => (() => unknown) | undefined;

/** A press would wait for its handler to end, and some of them wait for the user. */
const touch = (element: Parameters<typeof fireEvent>[0]) => fireEvent(element, 'click', {});

const tap =
  (role: string) =>
  (name: string | RegExp): Step =>
  () => {
    const element = screen.queryAllByRole(role, { name, disabled: false }).at(-1);
    return element && (() => touch(element));
  };
export const press = tap('button');
export const choose = tap('radio');

export const fill =
  (label: string | RegExp, text: string): Step =>
  () => {
    const field = screen.queryAllByLabelText(label).find(({ props }) => props.onChangeText);
    if (!field || field.props.editable === false) return undefined;
    return () => fireEvent.changeText(field, text);
  };

export const see =
  (text: string | RegExp): Step =>
  () =>
    screen.queryAllByText(text).length > 0 ? () => {} : undefined;

export const answer =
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

/** On the screen, in a dialog or in a toast. */
export const told =
  (words: RegExp): Step =>
  () =>
    announcements().some((text) => words.test(text)) ? () => {} : see(words)();

interface Devices {
  device: SimulatedLedger;
  signerPhone: SignerPhone;
}

/**
 * Somebody who goes on wherever a screen lets them, and agrees to whatever they are asked, to the last step
 * or until they can't and are told the refusal. Gives what has asked for their authorisation.
 */
export async function follow(steps: Step[], { device, signerPhone }: Devices, refusal?: RegExp) {
  alert.mockClear();
  toast.mockClear();
  const asked = new Set<string>();
  const left = [...steps];
  const end = Date.now() + PATIENCE;
  let response: string | undefined;

  async function authorise(): Promise<boolean> {
    const [code, scanner] = [find('Code'), find('Scanner')];
    if (device.hasPrompt) {
      asked.add('Ledger');
      device.decide(true);
    } else if (code) {
      asked.add('signer phone');
      await act(async () => void (response = await signerPhone.answer(code.props.data)));
      await touch(screen.getByLabelText('Scan Response'));
    } else if (scanner && response) {
      await act(async () => scanner.props.onScan(response, () => {}));
      response = undefined;
    } else if (screen.queryByLabelText('0 of 6 digits entered')) {
      asked.add('PIN');
      for (const digit of PIN) await touch(screen.getByLabelText(digit));
    } else return false;
    return true;
  }

  while (Date.now() < end) {
    if (!(await authorise())) {
      const step = left[0]?.();
      if (step) {
        left.shift();
        await step();
        continue;
      }
      if (left.length === 0 || (refusal && told(refusal)())) return [...asked];
    }
    await act(() => new Promise((resolve) => setTimeout(resolve, 40)));
  }
  const shown = screen.queryAllByText(/./).map(({ children }) => children.join(''));
  throw new Error(
    `Stuck before step ${steps.length - left.length + 1}, asked by [${[...asked]}]:\n` +
      [...announcements(), ...shown].join(' | '),
  );
}
