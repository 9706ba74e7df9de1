import { render, screen } from '@testing-library/react-native';
import { Dimensions } from 'react-native';

import { SentAmount } from './SentAmount';

test.each([
  ['1,250.50', 'ZUN', ['1,250.50 ZUN']],
  ['3', 'Harbour Ferry Ticket Winter Edition', ['3', 'Harbour Ferry Ticket Winter Edition']],
  ['1,234,567.890123456789012345', 'DUST', ['1,234,567', '.890123456789012345 DUST']],
])('%s %s is shown completely, with the whole number in the first line', async (...given) => {
  const [amount, symbol, lines] = given;
  const window = { width: 390, height: 844, scale: 2, fontScale: 1 };
  Dimensions.set({ window, screen: window });
  await render(<SentAmount amount={amount} symbol={symbol} />);
  expect(screen.getAllByText(/./).map(({ props }) => props.children)).toEqual(lines);
});
