// WalletConnect's utilities take these two parts of a toolbox for another chain. Loading the rest, a curve for
// pairings above all, stopped a phone for seconds.
export * as Secp256k1 from 'ox/Secp256k1';
export * as Signature from 'ox/Signature';
