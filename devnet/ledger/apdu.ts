/** An APDU command. */
export interface Command {
  cla: number;
  ins: number;
  p1: number;
  p2: number;
  data: Uint8Array;
}

export const Status = {
  OK: 0x9000,
  LOCKED: 0x5515,
  WRONG_LENGTH: 0x6700,
  INVALID_DATA: 0x6984,
  REFUSED: 0x6986,
  WRONG_PARAMETERS: 0x6b00,
  UNKNOWN_INSTRUCTION: 0x6d00,
  UNKNOWN_CLASS: 0x6e00,
} as const;

export function readCommand(bytes: Uint8Array): Command {
  const [cla = 0, ins = 0, p1 = 0, p2 = 0, length = 0] = bytes;
  return { cla, ins, p1, p2, data: bytes.slice(5, 5 + length) };
}

/** A response ends with its status. */
export const reply = (status: number, ...data: Uint8Array[]): Uint8Array =>
  Buffer.concat([...data, Buffer.from([status >> 8, status & 0xff])]);

/** The response to the command that asks for the open app and its version. */
export function describeApp({ name, version }: { name: string; version: string }): Uint8Array {
  const parts = [Buffer.from(name), Buffer.from(version), Buffer.from([0x02])];
  const withLengths = parts.flatMap((part) => [Buffer.from([part.length]), part]);
  return reply(Status.OK, Buffer.from([0x01]), ...withLengths);
}
