// Lets Node import the app's own modules, which name each other without an extension.
import { existsSync } from 'node:fs';
import { registerHooks } from 'node:module';

registerHooks({
  resolve(specifier, context, next) {
    for (const extension of specifier.startsWith('.') ? ['', '.web.ts', '.ts'] : []) {
      const url = new URL(specifier + extension, context.parentURL);
      if (url.pathname.endsWith('.ts') && existsSync(url)) {
        return { url: url.href, format: 'module-typescript', shortCircuit: true };
      }
    }
    return next(specifier, context);
  },
});
