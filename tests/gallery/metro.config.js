const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

// A separate app that uses the wallet's sources and packages
const root = join(__dirname, '../..');
const config = getDefaultConfig(__dirname);
config.watchFolders = [root];
config.resolver.nodeModulesPaths = [join(root, 'node_modules')];
config.resolver.assetExts.push('wasm');
module.exports = config;
