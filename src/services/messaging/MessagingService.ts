import { equalBytes } from '@noble/ciphers/utils.js';

import { accountAt, requireWallet } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import {
  getCachedKeyPair,
  type MessagingKeyPair,
  releaseMessagingKeyPair,
} from '@/services/keyStore/messagingKeys';
import {
  MAX_MESSAGE_BYTES,
  MESSAGE_FEE_MICRO,
  messageBytes,
} from '@/services/model/messagingConstants';
import { hasOwnKey } from '@/services/model/ownAccount';
import { NO_OWN_KEY } from './ability';
import { getMessagingPublicKey, registerMessagingKey } from './keyRegistry';
import { encryptMessageV2 } from './notes/encryption';
import {
  createMessageNoteV2,
  getPublicKeyFromAddress,
  parseMessageNote,
} from './notes/messageNotes';
import type { RowQuery } from './reading/messageRows';
import { readPage } from './reading/readPage';
import { NoteFailure, sendNote, wasSentEarlier } from './sendNote';
import type { ChatMessage, MessagePage, NoteRow, SendAttempt } from './types';

export interface SendMessageParams {
  senderAddress: string;
  recipientAddress: string;
  content: string;
  /** The stored data of an earlier attempt to send this message. */
  attempt?: SendAttempt;
  /** Stores the data that a retry needs. Called before the message is sent; if it rejects, nothing is sent. */
  saveAttempt?: (attempt: SendAttempt) => Promise<void>;
}

interface FetchOptions extends Partial<Omit<RowQuery, 'owner' | 'counterpart'>> {
  /** Rows for which it returns true are skipped. */
  isKnown?: (row: NoteRow) => boolean;
}

/** Sends and reads messages: payments of 0 with an encrypted note that only the recipient can decrypt. */
export class MessagingService {
  private static instance?: MessagingService;

  static getInstance(): MessagingService {
    return (MessagingService.instance ??= new MessagingService());
  }

  async sendMessage(
    params: SendMessageParams,
    pin?: string,
  ): Promise<{ txId: string; message: ChatMessage }> {
    const { senderAddress: from, recipientAddress: to, content, attempt, saveAttempt } = params;
    await findAccount(from, 'Sender account not found');
    const note = attempt?.note ?? (await this.createNote(params, pin));
    const wasSent = attempt && (await wasSentEarlier(attempt));
    // It isn't sent without a word hours after it was written
    if (wasSent === false && !attempt!.isRefused)
      throw new NoteFailure('It expired before the network confirmed it.', false);
    const txId = wasSent
      ? attempt!.txId
      : await sendNote({ from, to, note }, pin, async (id) =>
          saveAttempt?.({ note, txId: id, sentAt: Date.now() }),
        );
    const parsed = parseMessageNote(note);
    const timestamp = parsed?.version === 2 ? parsed.payload.t : Date.now();
    const common = { direction: 'sent', status: 'confirmed', fee: MESSAGE_FEE_MICRO } as const;
    return { txId, message: { ...common, id: txId, threadId: to, content, timestamp } };
  }

  /** A page of one conversation. */
  fetchMessages(
    owner: string,
    counterpart: string,
    pair: MessagingKeyPair,
    { limit = 50, isKnown, ...rounds }: FetchOptions = {},
  ): Promise<MessagePage> {
    return readPage({ owner, counterpart, limit, ...rounds }, pair, isKnown);
  }

  /** A page with the messages of all conversations. */
  fetchAllConversations(
    owner: string,
    pair: MessagingKeyPair,
    { limit = 100, isKnown, ...rounds }: FetchOptions = {},
  ): Promise<MessagePage> {
    return readPage({ owner, limit, ...rounds }, pair, isKnown);
  }

  async deriveMessagingKeyPair(address: string, pin?: string): Promise<MessagingKeyPair> {
    const cached = getCachedKeyPair(address);
    if (cached) return cached;
    const account = await findAccount(address, 'Account not found');
    if (!hasOwnKey(account)) throw new Error(NO_OWN_KEY);
    return releaseMessagingKeyPair(account, pin);
  }

  /** Returns the transaction id of the registration. */
  async registerKey(address: string, pin?: string): Promise<string> {
    const account = await findAccount(address, 'Account not found');
    const { publicKey } = await this.deriveMessagingKeyPair(address, pin);
    return registerMessagingKey(publicKey, account, pin);
  }

  /**
   * For an account of the wallet. Returns false if another key than the account's own is registered, as it could not
   * decrypt messages for that key. This is checked only if the account's key pair is cached. Rejects when the lookup
   * fails.
   */
  async isKeyRegistered(address: string): Promise<boolean> {
    const registered = await getMessagingPublicKey(address);
    const own = getCachedKeyPair(address)?.publicKey;
    return registered !== undefined && (!own || equalBytes(registered, own));
  }

  private async createNote(params: SendMessageParams, pin?: string): Promise<string> {
    const { senderAddress, recipientAddress, content } = params;
    const bytes = messageBytes(content);
    if (bytes > MAX_MESSAGE_BYTES)
      throw new Error(`Message too long: ${bytes} bytes (max ${MAX_MESSAGE_BYTES})`);
    await this.assertRegistered(senderAddress);
    const recipientKey = await getMessagingPublicKey(recipientAddress);
    if (!recipientKey) {
      throw new Error(
        'Recipient has not registered for encrypted messaging. They must enable messaging first.',
      );
    }
    await this.deriveMessagingKeyPair(senderAddress, pin);
    await this.assertRegistered(senderAddress); // again, as the cached key pair is now compared too
    const sender = getPublicKeyFromAddress(senderAddress);
    return createMessageNoteV2(await encryptMessageV2(content, sender, recipientKey));
  }

  private async assertRegistered(address: string): Promise<void> {
    if (await this.isKeyRegistered(address)) return;
    throw new Error(
      'You must register for encrypted messaging before sending messages. Please enable messaging first.',
    );
  }
}

async function findAccount(address: string, failure: string) {
  const account = accountAt(requireWallet(await readWallet()), address);
  if (!account) throw new Error(failure);
  return account;
}
