import { ABIMethod, ABIType } from 'algosdk';
import { createHash } from 'node:crypto';
import type { ABIValue } from 'algosdk';
import type { Call, Contract } from './Contract.ts';

const RETURN_PREFIX = Buffer.from('151f7c75', 'hex');

const selectorOf = (signature: string): Buffer =>
  createHash('sha512-256').update(signature).digest().subarray(0, 4);

export type Methods = Record<string, (call: Call, ...args: never[]) => ABIValue | void>;

export function methodArgs(signature: string, values: ABIValue[]): Uint8Array[] {
  const method = ABIMethod.fromSignature(signature);
  return [
    method.getSelector(),
    ...values.map((value, i) => (method.args[i]!.type as ABIType).encode(value)),
  ];
}

export function assert(condition: boolean, message: string): void {
  if (!condition) throw new Error(`assert failed: ${message}`);
}

/**
 * Creates a contract from ABI methods by their signatures. The methods get addresses as text and numbers as `bigint`.
 * `other` handles calls to unknown methods, which fail without it.
 */
export function abiContract(methods: Methods, fallback?: (call: Call) => void): Contract {
  const bySelector = new Map(
    Object.entries(methods).map(([signature, run]) => {
      const method = ABIMethod.fromSignature(signature);
      return [Buffer.from(method.getSelector()).toString('hex'), { method, run }];
    }),
  );
  return {
    run(call) {
      const [selector, ...args] = call.args;
      const found = bySelector.get(Buffer.from(selector ?? []).toString('hex'));
      if (!found) {
        if (!fallback) throw new Error('err opcode executed');
        fallback(call);
        return;
      }
      const { method, run } = found;
      if (args.length !== method.args.length)
        throw new Error(
          `invalid ApplicationArgs index ${Math.min(args.length, method.args.length) + 1}`,
        );
      // Copied, as the SDK can't decode nested lists from a view of a larger buffer
      const values = method.args.map((arg, i) =>
        (arg.type as ABIType).decode(new Uint8Array(args[i]!)),
      );
      const result = run(call, ...(values as never[]));
      if (method.returns.type !== 'void')
        call.log(
          Buffer.concat([
            RETURN_PREFIX,
            (method.returns.type as ABIType).encode(result as ABIValue),
          ]),
        );
    },
  };
}

export interface ContractEvent {
  encode(...values: ABIValue[]): Uint8Array;
  /** Returns the event's values, or undefined for the log of another event */
  decode(log: Uint8Array): ABIValue[] | undefined;
}

/** An ARC-28 event: a log with the hash of the signature and the values as a tuple. */
export function contractEvent(signature: string): ContractEvent {
  const prefix = selectorOf(signature);
  const tuple = ABIType.from(signature.slice(signature.indexOf('(')));
  return {
    encode: (...values) => Buffer.concat([prefix, tuple.encode(values)]),
    decode: (log) =>
      prefix.equals(log.subarray(0, 4)) ? (tuple.decode(log.subarray(4)) as ABIValue[]) : undefined,
  };
}
