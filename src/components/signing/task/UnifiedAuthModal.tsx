import { useAuth } from '@/stores/auth/AuthProvider';
import { AuthorisationCard, type AuthorisationCardProps } from './AuthorisationCard';

export interface UnifiedAuthModalProps extends Omit<AuthorisationCardProps, 'offersBiometrics'> {
  /** The opener shows and hides the modal, which never hides itself. */
  visible: boolean;
  /** Whether to offer finger or face; as the user has set it for the app, when absent. */
  biometricEnabled?: boolean;
}

/** Asks for the PIN, or a finger or face, before an action that its opener then carries out itself. */
export function UnifiedAuthModal({ visible, biometricEnabled, ...card }: UnifiedAuthModalProps) {
  const { authState } = useAuth();
  if (!visible) return null;
  // A new card for each opening: what was typed in the last one is gone
  const offersBiometrics = biometricEnabled ?? authState.biometricEnabled;
  return <AuthorisationCard {...card} offersBiometrics={offersBiometrics} />;
}
