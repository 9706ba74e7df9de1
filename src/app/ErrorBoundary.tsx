import { Component, type ErrorInfo, type ReactNode } from 'react';
import { FailurePage } from './FailurePage';
import { firstScreen } from './start/firstScreen';

interface Props {
  children: ReactNode;
  /** The screen that this stands around; around the whole app there is none. */
  screen?: {
    /** Nobody gets past it: an update that can't draw it is no good. */
    isFirst: boolean;
    params?: unknown;
    onBack?: () => void;
  };
}

interface State {
  error?: unknown;
  hasError?: boolean;
}

/** A failure while drawing anything below shows a page with ways out in its place. */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown) {
    return { hasError: true, error };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('ErrorBoundary caught an error:', error);
    console.error('Error info:', info.componentStack);
    const { screen } = this.props;
    if (screen) firstScreen.isDrawn(); // the rest of the app goes on, and its services with it
    if (screen && !screen.isFirst) return;
    import('@/services/updates/trial')
      .then(({ endTrialAsFailed }) => endTrialAsFailed(error))
      .catch((failure) => console.warn('Failed to give up an update:', failure));
  }

  override componentDidUpdate({ screen }: Props) {
    // Asked to show something else, it may well be able to
    if (this.state.hasError && screen?.params !== this.props.screen?.params) this.tryAgain();
  }

  /** Everything below is made anew; around the whole app, the lock too. */
  private readonly tryAgain = () => this.setState({ hasError: false, error: undefined });

  override render() {
    const { hasError, error } = this.state;
    if (!hasError) return this.props.children;
    return <FailurePage error={error} onRetry={this.tryAgain} onBack={this.props.screen?.onBack} />;
  }
}
