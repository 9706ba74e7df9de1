/*
 * Static helpers for the security screens that mostly pass calls on to the platform's biometrics.
 * Only the session id and the biometric prompt add logic of their own, and both turn a failure
 * into a usable result.
 */
import { biometrics, crypto } from '@/platform/adapters';
import type { BiometricAuthResult, BiometricCapability, BiometricType } from '@/platform/types';
import { showBiometricPrompt } from '@/services/keyStore/biometrics';
import { isPin } from './pin';

export class SecurityUtils {
  static generateSessionId(): string {
    try {
      return `session_${crypto.randomUUID()}`;
    } catch {
      // The id only distinguishes sessions, so it need not be secure
      return `session_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 10)}`;
    }
  }

  static getBiometricCapability(): Promise<BiometricCapability> {
    return biometrics.getCapability();
  }

  static getAuthType(): Promise<BiometricType> {
    return biometrics.getAuthType();
  }

  static registerWebAuthnCredential(options: unknown): Promise<unknown> {
    return biometrics.registerCredential(options);
  }

  /**
   * Failures are returned as results, so callers must look at `success` and not rely on a
   * rejection.
   */
  static async authenticateWithBiometrics(): Promise<BiometricAuthResult> {
    try {
      const { available, enrolled } = await biometrics.getCapability();
      if (!available) return { success: false, error: 'Biometric authentication not available' };
      if (!enrolled) return { success: false, error: 'No biometric authentication enrolled' };
      // Without `await`, a rejected prompt would escape the `catch` below.
      return await showBiometricPrompt('Authenticate to access your wallet');
    } catch (error) {
      // A thrown value that isn't an `Error`, or one with an empty message, ends up as 'Unknown
      // error'.
      const message = error instanceof Error ? error.message : '';
      return { success: false, error: message || 'Unknown error' };
    }
  }

  /**
   * Checks the form only; `matchesStoredPin` compares with the stored PIN.
   */
  static validatePinFormat(pin: string): boolean {
    return isPin(pin);
  }

  /** Not implemented: no device is checked. */
  static isJailbroken(): boolean {
    return false;
  }
}
