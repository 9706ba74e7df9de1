export type MessageStatus = 'pending' | 'confirmed' | 'failed';

export interface ChatMessage {
  /** The transaction's id; until it is sent, "pending-" and the time of writing. */
  id: string;
  /** The counterpart's address. */
  threadId: string;
  direction: 'sent' | 'received';
  content: string;
  /** Written by this account without leaving its text on this phone: only its reader can open it. */
  isElsewhere?: true;
  /** ms since the epoch: the block's time, and this phone's until there is a block. */
  timestamp: number;
  status: MessageStatus;
  confirmedRound?: number;
  /** Base units. */
  fee: number;
}

/** What a message was first sent as. Another try finishes that, and never encrypts anew. */
export interface SendAttempt {
  note: string;
  txId: string;
}

/** A payment with a note, as the back end or the indexer tells of it. */
export interface NoteRow {
  id: string;
  sender: string;
  receiver: string;
  /** Empty when it is known to be of no use. */
  note: string;
  round?: number;
  /** The block's time in ms since the epoch. */
  timestamp?: number;
  fee?: number;
}

/** One answer about an account's messages. */
export interface MessagePage {
  /** What could be opened and wasn't known before, oldest first. */
  messages: ChatMessage[];
  /** What the account wrote to others and wasn't known. It can't open those, but recognises its copies by them. */
  sent: NoteRow[];
  /** Up to this round nothing is missing in what the indexer gave. Absent when there was no need to ask it. */
  reachedRound?: number;
  /** Where the next older page begins; absent when there is none. */
  beforeRound?: number;
}
