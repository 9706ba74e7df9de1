import { Component, type ErrorInfo, type ReactNode } from 'react';
import { FailurePage } from './FailurePage';

interface State {
  error?: unknown;
  hasError?: boolean;
}

/** The last net: a failure while drawing anything below shows this instead of a blank screen. */
export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown) {
    return { hasError: true, error };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('ErrorBoundary caught an error:', error);
    console.error('Error info:', info.componentStack);
    import('@/services/updates/trial')
      .then(({ endTrialAsFailed }) => endTrialAsFailed(error))
      .catch((failure) => console.warn('Failed to give up an update:', failure));
  }

  /** Everything below is made anew, the lock too. */
  private readonly tryAgain = () => this.setState({ hasError: false, error: undefined });

  override render() {
    const { hasError, error } = this.state;
    return hasError ? <FailurePage error={error} onRetry={this.tryAgain} /> : this.props.children;
  }
}
