export interface PasswordStrength {
  /** Depends only on the length. */
  isValid: boolean;
  /** From 0 to 4. */
  score: number;
  /** Hints on how to improve the password. */
  feedback: string[];
}

const MIN_LENGTH = 8;
const LONG_LENGTH = 12;

const kinds: [pattern: RegExp, hint: string][] = [
  [/[a-z]/, 'Add lowercase letters'],
  [/[A-Z]/, 'Add uppercase letters'],
  [/[0-9]/, 'Add numbers'],
  [/[!@#$%^&*()_+\-=[\]{};':"\\|,.<>/?]/, 'Add special characters'],
];

export function validatePasswordStrength(password: string): PasswordStrength {
  const isValid = password.length >= MIN_LENGTH;
  const hints = kinds.filter(([pattern]) => !pattern.test(password)).map(([, hint]) => hint);
  const points = Number(isValid) + Number(password.length >= LONG_LENGTH);
  return {
    isValid,
    score: Math.floor(points + (kinds.length - hints.length) / 2),
    feedback: isValid ? hints : [`Password must be at least ${MIN_LENGTH} characters`, ...hints],
  };
}

export const getPasswordStrengthLabel = (score: number): string =>
  ['Very Weak', 'Weak', 'Fair', 'Good', 'Strong'][score] ?? 'Unknown';

export const getPasswordStrengthColor = (score: number): string =>
  ['#EF4444', '#F97316', '#EAB308', '#22C55E', '#10B981'][score] ?? '#6B7280';
