import { useAuth } from '@/stores/auth/AuthProvider';
import { AuthorisationCard, type AuthorisationCardProps } from './AuthorisationCard';

export interface UnifiedAuthModalProps extends Omit<AuthorisationCardProps, 'offersBiometrics'> {
  /** The modal never hides itself. */
  visible: boolean;
  /** Whether to offer biometrics. Defaults to the user's setting. */
  biometricEnabled?: boolean;
}

/** Asks for the PIN or biometrics before an action, which the caller runs in `onSuccess`. */
export function UnifiedAuthModal({ visible, biometricEnabled, ...card }: UnifiedAuthModalProps) {
  const { authState } = useAuth();
  if (!visible) return null;
  // The card is unmounted while hidden, so that it forgets the digits that were typed
  const offersBiometrics = biometricEnabled ?? authState.biometricEnabled;
  return <AuthorisationCard {...card} offersBiometrics={offersBiometrics} />;
}
