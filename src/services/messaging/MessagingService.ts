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
import { createMessageNoteV2, getPublicKeyFromAddress } from './notes/messageNotes';
import type { RowQuery } from './reading/messageRows';
import { readPage } from './reading/readPage';
import { finishAttempt, sendNote } from './sendNote';
import type { ChatMessage, MessagePage, NoteRow, SendAttempt } from './types';

export interface SendMessageParams {
  senderAddress: string;
  recipientAddress: string;
  content: string;
  /** The stored data of the last attempt to send this message. */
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
    const { senderAddress, recipientAddress: threadId, content, attempt } = params;
    await findAccount(senderAddress, 'Sender account not found');
    const finished = attempt && (await finishAttempt(attempt));
    const { txId, sentAt: timestamp = Date.now() } = finished
      ? attempt
      : await this.sendNew(params, pin);
    const common = { direction: 'sent', status: 'confirmed', fee: MESSAGE_FEE_MICRO } as const;
    return { txId, message: { ...common, id: txId, threadId, content, timestamp } };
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

  /** Encrypts the text even if that was done before: the recipient may have another key by now. */
  private async sendNew(params: SendMessageParams, pin?: string): Promise<SendAttempt> {
    const { senderAddress: from, recipientAddress: to, content, saveAttempt } = params;
    const bytes = messageBytes(content);
    if (bytes > MAX_MESSAGE_BYTES)
      throw new Error(`Message too long: ${bytes} bytes (max ${MAX_MESSAGE_BYTES})`);
    await this.assertRegistered(from);
    const recipientKey = await getMessagingPublicKey(to);
    if (!recipientKey) {
      throw new Error(
        'Recipient has not registered for encrypted messaging. They must enable messaging first.',
      );
    }
    await this.deriveMessagingKeyPair(from, pin);
    await this.assertRegistered(from); // again, as the cached key pair is now compared too
    const payload = await encryptMessageV2(content, getPublicKeyFromAddress(from), recipientKey);
    const note = createMessageNoteV2(payload);
    const txId = await sendNote({ from, to, note }, pin, async (payment) =>
      saveAttempt?.({ ...payment, sentAt: payload.t }),
    );
    return { txId, sentAt: payload.t };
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
