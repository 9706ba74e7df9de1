/*
 * Draws the toasts of the app's configuration directly in the page, without triggering them
 * through the toast library.
 */
import type { ReactElement } from 'react';
import type { ToastConfigParams } from 'react-native-toast-message';
import { toastConfig } from '@/components/ui/overlays/toastConfig';
import { Section } from './Section';

type DrawToast = (params: Partial<ToastConfigParams<unknown>>) => ReactElement;

export const Toasts = () => (
  <Section title="Toasts">
    {Object.entries(toastConfig).map(([type, Toast]) => {
      // The cast allows a call with just some of the library's parameters.
      const draw = Toast as DrawToast;
      return (
        <Draw
          key={type}
          toast={() =>
            draw({ text1: type, text2: 'What happened, in a line or two', props: { queueSize: 2 } })
          }
        />
      );
    })}
  </Section>
);

/**
 * As a component of its own, it gives hooks inside a toast their own place, outside the loop.
 */
const Draw = ({ toast }: { toast: () => ReactElement }) => toast();
