// WalletConnect needs only these two modules of the `ox` package. Loading the others, above all the BLS12-381 curve,
// would block a phone for seconds.
export * as Secp256k1 from 'ox/Secp256k1';
export * as Signature from 'ox/Signature';
