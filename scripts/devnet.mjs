// npm run devnet: the local blockchains and services alone.
import { ensureInstalled, run, whenAbandoned } from './lib/tools.mjs';

await ensureInstalled();
whenAbandoned(() => process.kill(process.pid)); // `run` stops the devnet first
process.exit(await run('node', ['devnet/main.ts']));
