const DIGITS = '0123456789abcdef';

/** The bytes as lower-case hexadecimal digits in ASCII. For secrets, as a string could not be wiped. */
export function toHexDigits(bytes: Uint8Array): Uint8Array {
  const digits = new Uint8Array(bytes.length * 2);
  bytes.forEach((byte, i) => {
    digits[i * 2] = DIGITS.charCodeAt(byte >> 4);
    digits[i * 2 + 1] = DIGITS.charCodeAt(byte & 15);
  });
  return digits;
}

/** The reverse of `toHexDigits`; undefined if the input isn't valid. */
export function parseHexDigits(digits: Uint8Array): Uint8Array | undefined {
  if (digits.length === 0 || digits.length % 2 !== 0) return undefined;
  const bytes = new Uint8Array(digits.length / 2);
  for (let i = 0; i < digits.length; i++) {
    const value = parseInt(String.fromCharCode(digits[i]!), 16);
    if (Number.isNaN(value)) {
      bytes.fill(0);
      return undefined;
    }
    bytes[i >> 1] = (bytes[i >> 1]! << 4) | value;
  }
  return bytes;
}
