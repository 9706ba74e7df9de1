import { ABIMethod, ABIType } from 'algosdk';
import { createHash } from 'node:crypto';
import type { ABIValue } from 'algosdk';
import type { Call, Contract } from './Contract.ts';

const RETURN_PREFIX = Buffer.from('151f7c75', 'hex');

const selectorOf = (signature: string): Buffer =>
  createHash('sha512-256').update(signature).digest().subarray(0, 4);

export type Methods = Record<string, (call: Call, ...args: never[]) => ABIValue | void>;

/** What a call of the method carries. */
export function methodArgs(signature: string, values: ABIValue[]): Uint8Array[] {
  const method = ABIMethod.fromSignature(signature);
  return [
    method.getSelector(),
    ...values.map((value, i) => (method.args[i]!.type as ABIType).encode(value)),
  ];
}

export function requireThat(condition: boolean, otherwise: string): void {
  if (!condition) throw new Error(`assert failed: ${otherwise}`);
}

/**
 * A contract made of ABI methods, by signature; addresses arrive as text, numbers as big integers.
 * Calls of no known method go to `other`, or are refused.
 */
export function abiContract(methods: Methods, other?: (call: Call) => void): Contract {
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
        if (!other) throw new Error('err opcode executed');
        other(call);
        return;
      }
      const { method, run } = found;
      if (args.length !== method.args.length)
        throw new Error(
          `invalid ApplicationArgs index ${Math.min(args.length, method.args.length) + 1}`,
        );
      // Copies: the SDK misreads nested lists from a view into a larger buffer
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
  /** The event's values, when the log is one of this event */
  decode(log: Uint8Array): ABIValue[] | undefined;
}

/** A log line that indexers recognise: the signature's hash, then the values as a tuple. */
export function contractEvent(signature: string): ContractEvent {
  const prefix = selectorOf(signature);
  const tuple = ABIType.from(signature.slice(signature.indexOf('(')));
  return {
    encode: (...values) => Buffer.concat([prefix, tuple.encode(values)]),
    decode: (log) =>
      prefix.equals(log.subarray(0, 4)) ? (tuple.decode(log.subarray(4)) as ABIValue[]) : undefined,
  };
}
