import { UnreadablePage } from './UnreadablePage';

export const WalletUnreadable = ({ onRetry }: { onRetry: () => void }) => (
  <UnreadablePage
    title="Your wallet could not be read"
    text="Nothing has been changed or deleted. Try again; if it keeps happening, restart your phone."
    onRetry={onRetry}
  />
);
