import { readFileSync } from 'node:fs';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { ErrorBoundary } from './ErrorBoundary';
import { lazyScreen } from './lazyScreen';

/** Imports code as the bundles for phones do, with their own runtime. */
function importOnPhone(runCode: () => void): () => Promise<any> {
  const phone = { ErrorUtils } as never as Record<'__d' | '__r', any>;
  const runtime = readFileSync(require.resolve('metro-runtime/src/polyfills/require.js'), 'utf8');
  new Function('global', '__DEV__', '__METRO_GLOBAL_PREFIX__', runtime)(phone, false, '');
  phone.__d(runCode, 0);
  return async () => phone.__r.importAll(0);
}

test('broken code of a screen that was loaded early is only reported when the screen opens', async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  ErrorUtils.setGlobalHandler(() => {}); // otherwise it ends the test
  const Broken = lazyScreen(
    'Broken',
    importOnPhone(() => {
      throw new Error('This update is broken');
    }),
  );
  function App() {
    const [isOpen, setIsOpen] = useState(false);
    return isOpen ? <Broken /> : <Text onPress={() => setIsOpen(true)}>Balances</Text>;
  }
  await render(
    <ErrorBoundary>
      <App />
    </ErrorBoundary>,
  );
  await expect(Broken.preload()).rejects.toThrow();
  await fireEvent.press(screen.getByText('Balances'));
  expect(await screen.findByText('This update is broken')).toBeOnTheScreen();

  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  expect(screen.getByText('Balances')).toBeOnTheScreen();
});
