import { ABIMethod, ABIType, bytesToHex } from 'algosdk';

import type { Question } from './questions';
import { calledIn, type Result, type Trial } from './results';

/** The standard's own methods: of these each one that moves tokens has to report it. */
const reporting = [
  'arc200_transfer(address,uint256)bool',
  'arc200_transferFrom(address,address,uint256)bool',
  'arc200_balanceOf(address)uint256',
  'arc200_totalSupply()uint256',
].map((signature) => bytesToHex(ABIMethod.fromSignature(signature).getSelector()));

/** arc200_Transfer(address,address,uint256) */
const TRANSFER = '7983c35c';
const transferred = ABIType.from('(address,address,uint256)');

/**
 * For a group without room for questions: a contract's own word counts for its own tokens, if it was called for
 * nothing that it could keep to itself.
 */
export function readReports(
  questions: readonly Question[],
  results: readonly Result[],
  trial: Trial,
): Trial | undefined {
  const changes = new Map(trial.changes);
  for (const { contractId, isAllowance, about } of questions) {
    const calls = results.filter((result) => calledIn(result) === contractId);
    const isOpen = calls.every(({ txn }) =>
      reporting.includes(bytesToHex(txn.txn.applicationCall!.appArgs[0] ?? new Uint8Array())),
    );
    if (isAllowance || !isOpen) return undefined;
    for (const { from, to, units } of readTransfers(calls)) {
      const change = (to === about[0] ? units : 0n) - (from === about[0] ? units : 0n);
      changes.set(contractId, (changes.get(contractId) ?? 0n) + change);
    }
  }
  return { ...trial, changes };
}

export const readTransfers = (calls: readonly Result[]) =>
  calls
    .flatMap(({ logs }) => logs ?? [])
    .filter((log) => bytesToHex(log.slice(0, 4)) === TRANSFER)
    .map((log) => {
      const [from, to, units] = transferred.decode(log.slice(4)) as [string, string, bigint];
      return { from, to, units };
    });
