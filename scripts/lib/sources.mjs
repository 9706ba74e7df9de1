// Lets Node import the app's own modules, which name each other without an extension.
import { existsSync, readFileSync } from 'node:fs';
import { registerHooks, stripTypeScriptTypes } from 'node:module';

process.removeAllListeners('warning'); // Node would call the rewriting experimental each time

const sources = new URL('../../src/', import.meta.url).href;

registerHooks({
  resolve(written, context, next) {
    const specifier = written.replace(/^@\//, sources);
    for (const extension of /^(\.|file:)/.test(specifier) ? ['', '.web.ts', '.ts'] : []) {
      const url = new URL(specifier + extension, context.parentURL);
      if (url.pathname.endsWith('.ts') && existsSync(url)) {
        return { url: url.href, format: 'module-typescript', shortCircuit: true };
      }
    }
    return next(specifier, context);
  },
  load(url, context, next) {
    if (context.format !== 'module-typescript' || !url.includes('/src/')) return next(url, context);
    const source = readFileSync(new URL(url), 'utf8');
    // By itself Node only strips types, and the app also uses what has to be rewritten
    return {
      format: 'module',
      source: stripTypeScriptTypes(source, { mode: 'transform' }),
      shortCircuit: true,
    };
  },
});
