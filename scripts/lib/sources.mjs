// Lets Node import the app's own modules, whose imports have no file extensions.
import { existsSync, readFileSync } from 'node:fs';
import { registerHooks, stripTypeScriptTypes } from 'node:module';

process.removeAllListeners('warning'); // hides Node's warnings about the experimental type transformation

const sources = new URL('../../src/', import.meta.url).href;

globalThis.require = () => undefined; // the bundler provides it, for pictures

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
    // By default Node only strips types, but the app also uses TypeScript features that need a transformation
    return {
      format: 'module',
      source: stripTypeScriptTypes(source, { mode: 'transform' }),
      shortCircuit: true,
    };
  },
});
