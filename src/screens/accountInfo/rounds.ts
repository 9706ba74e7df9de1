const SECONDS_PER_ROUND = 2.8;
const DAY = 86_400;

/** In whole seconds; 2.8 has no exact double, and a full day must not come out a hair short. */
const secondsOf = (rounds: number) => Math.floor((rounds * (SECONDS_PER_ROUND * 10)) / 10);

/** How long ago an account was made, counted back from the current round. */
export function accountAge(createdRound: number, currentRound: number): string {
  const all = Math.floor(secondsOf(Math.max(0, currentRound - createdRound)) / DAY);
  const years = Math.floor(all / 365);
  const months = Math.floor((all % 365) / 30);
  const days = (all % 365) % 30;
  return [
    years > 0 && `${years} ${years === 1 ? 'year' : 'years'}`,
    months > 0 && `${months} ${years > 0 && months === 1 ? 'month' : 'months'}`,
    (days > 0 || all === 0) && `${days} days`,
  ]
    .filter(Boolean)
    .join(' ');
}

/** What a node says of an account's part in consensus. */
export interface Participation {
  isOnline: boolean;
  /** The node's, when it answered. */
  round?: number;
  /** The last round of the voting key. */
  voteLastValid?: number;
  readAt: number;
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
