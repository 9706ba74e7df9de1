import { Algodv2, assignGroupID, Indexer, waitForConfirmation } from 'algosdk';
import type { Transaction } from 'algosdk';
import type { NetworkKey } from './networks.ts';
import type { Person } from './people.ts';

/** The SDK's clients for one network. */
export function connect(url: string, network: NetworkKey = 'zun') {
  const { port } = new URL(url);
  const algod = new Algodv2('', `${url}/${network}/algod`, port);
  const indexer = new Indexer('', `${url}/${network}/indexer`, port);
  return {
    algod,
    indexer,
    /** Signs and sends the transactions, several as one group, and waits for the confirmation. */
    async send(signer: Person, ...transactions: Transaction[]) {
      if (transactions.length > 1) assignGroupID(transactions);
      const signed = transactions.map((txn) => txn.signTxn(signer.secretKey));
      const { txid } = await algod.sendRawTransaction(signed).do();
      return waitForConfirmation(algod, txid, 2);
    },
  };
}

export type Client = ReturnType<typeof connect>;
