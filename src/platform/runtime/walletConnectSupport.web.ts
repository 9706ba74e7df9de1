// A browser has all that the library needs
export {};
