export type MessageStatus = 'pending' | 'confirmed' | 'failed';

export interface ChatMessage {
  /** The transaction id. Before the message is sent, "pending-" and the time of writing. */
  id: string;
  /** The counterpart's address. */
  threadId: string;
  direction: 'sent' | 'received';
  content: string;
  /** Set if the account sent it from another device. Its text is then unknown, as only the recipient can decrypt it. */
  isElsewhere?: true;
  /** Milliseconds since the epoch: the block's time or, before there is a block, the time on this phone. */
  timestamp: number;
  status: MessageStatus;
  confirmedRound?: number;
  /** Base units. */
  fee: number;
  /** Of a received message, in Base64. Its author has used this key only once, so all others with the same are copies. */
  ephemeralKey?: string;
}

/** The payment with which a message was sent last. As long as it may arrive, a retry finishes it instead of making another. */
export interface SendAttempt {
  txId: string;
  /** The last round in which the network can confirm it. Absent in data of earlier versions, and then it has passed. */
  lastValid?: number;
  /** When its note was written, in ms since the epoch. */
  sentAt?: number;
  /** A node has refused it, and the user was told that the message failed. It may still arrive. */
  isRefused?: boolean;
}

/** A payment with a note, from the back end or the indexer. */
export interface NoteRow {
  id: string;
  sender: string;
  receiver: string;
  /** Empty if it is invalid or not supported. */
  note: string;
  round?: number;
  /** The block's time in milliseconds since the epoch. */
  timestamp?: number;
  fee?: number;
}

/** A page of an account's messages. */
export interface MessagePage {
  /** New messages to the account, decrypted, oldest first. */
  messages: ChatMessage[];
  /**
   * New messages from the account. It can't decrypt them, but they confirm the copies that are stored on this phone.
   */
  sent: NoteRow[];
  /** The indexer's last round when it was read. Undefined if the indexer wasn't needed. */
  reachedRound?: number;
  /** The next page has the messages before this round. Undefined on the last page. */
  beforeRound?: number;
}
