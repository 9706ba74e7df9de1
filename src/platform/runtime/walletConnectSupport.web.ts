// Browsers have everything that WalletConnect needs
export {};
