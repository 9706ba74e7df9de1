import { secondsOf } from '@/services/network/roundTime';

const DAY = 86_400;

/** The age of an account as text, calculated from the current round. */
export function accountAge(createdRound: number, currentRound: number): string {
  const totalDays = Math.floor(secondsOf(Math.max(0, currentRound - createdRound)) / DAY);
  const years = Math.floor(totalDays / 365);
  const months = Math.floor((totalDays % 365) / 30);
  const days = (totalDays % 365) % 30;
  return [
    years > 0 && `${years} ${years === 1 ? 'year' : 'years'}`,
    months > 0 && `${months} ${years > 0 && months === 1 ? 'month' : 'months'}`,
    (days > 0 || totalDays === 0) && `${days} days`,
  ]
    .filter(Boolean)
    .join(' ');
}

/** An account's participation in consensus, as reported by a node. */
export interface Participation {
  isOnline: boolean;
  /** The current round. Missing if the network doesn't know the account. */
  round?: number;
  /** The last round of the voting key. */
  voteLastValid?: number;
  readAt: number;
  /** The node has not answered since. */
  isOutdated?: boolean;
}

export function getKeyExpirationInfo({ round, voteLastValid, readAt }: Participation): string[] {
  if (!round || !voteLastValid) return [];
  const seconds = secondsOf(voteLastValid - round);
  const expiry = new Date(readAt + seconds * 1000);
  const hours = Math.floor((seconds % DAY) / 3600);
  return [
    `Key Expires: Round ${voteLastValid}`,
    `Expiration: ${expiry.toLocaleDateString()} at ${expiry.toLocaleTimeString()}`,
    ...(seconds > 0 ? [`Time Remaining: ${Math.floor(seconds / DAY)} days, ${hours} hours`] : []),
  ];
}
