import { Component, type ErrorInfo, type ReactNode } from 'react';
import { onUncaughtError } from '@/platform/runtime/uncaughtErrors';
import { ThemeContext } from '@/theme/ThemeContext';
import { FailurePage } from './FailurePage';
import { firstScreen } from './start/firstScreen';

interface Props {
  children: ReactNode;
  /** For a boundary around a single screen. Undefined for the one around the whole app. */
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
 * Shows the failure page instead of its children if rendering them throws an error. The boundary around the whole app
 * also does this for uncaught errors.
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
    if (this.props.screen) firstScreen.markRendered(); // the services that wait for it are still needed
  }

  override componentDidUpdate({ screen }: Props) {
    // With other parameters the screen may work
    if (this.state.hasError && screen?.params !== this.props.screen?.params) this.tryAgain();
  }

  /** Mounts the children again. For the whole app that includes the lock screen, so the app is locked again. */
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
