// npm run devnet: the local blockchains and services alone.
import { ensureInstalled, run } from './lib/tools.mjs';

await ensureInstalled();
process.exit(await run('node', ['devnet/main.ts']));
