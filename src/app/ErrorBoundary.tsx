import { Component, type ErrorInfo, type ReactNode } from 'react';
import { onUncaughtError } from '@/platform/runtime/uncaughtErrors';
import { ThemeContext } from '@/theme/ThemeContext';
import { FailurePage } from './FailurePage';
import { firstScreen } from './start/firstScreen';

interface Props {
  children: ReactNode;
  /** The screen that this stands around; around the whole app there is none. */
  screen?: {
    params?: unknown;
    onBack?: () => void;
  };
}

interface State {
  error?: unknown;
  hasError?: boolean;
}

/**
 * A failure while drawing anything below shows a page with ways out in its place. Around the whole app, so does an error
 * that nobody caught.
 */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown) {
    return { hasError: true, error };
  }

  private stopListening?: () => void;

  override componentDidMount() {
    if (this.props.screen) return;
    this.stopListening = onUncaughtError((error) => this.setState({ hasError: true, error }));
  }

  override componentWillUnmount() {
    this.stopListening?.();
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('ErrorBoundary caught an error:', error);
    console.error('Error info:', info.componentStack);
    if (this.props.screen) firstScreen.markRendered(); // the rest of the app goes on, and its services with it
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
    return (
      <ThemeContext.Consumer>
        {(themes) => (
          <FailurePage
            error={error}
            theme={themes?.theme}
            onRetry={this.tryAgain}
            onBack={this.props.screen?.onBack}
          />
        )}
      </ThemeContext.Consumer>
    );
  }
}
