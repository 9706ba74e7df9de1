// npm run devnet: starts the local blockchains and services without the app.
import { ensureInstalled, run, onParentExit } from './lib/tools.mjs';

await ensureInstalled();
onParentExit(() => process.kill(process.pid)); // `run` stops the devnet first
process.exit(await run('node', ['devnet/main.ts']));
