// Generates both native projects in a scratch copy and checks what the configuration did to them.
import { cpSync, mkdtempSync, readFileSync, readdirSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

await ensureInstalled();
const scratch = mkdtempSync(join(tmpdir(), 'zun-native-'));
try {
  for (const name of ['package.json', 'app.config.ts', 'assets', 'index.ts', 'tsconfig.json']) {
    cpSync(join(root, name), join(scratch, name), { recursive: true });
  }
  symlinkSync(join(root, 'node_modules'), join(scratch, 'node_modules'));
  const code = await run('expo', ['prebuild', '--no-install'], { cwd: scratch, env: { CI: '1' } });
  if (code !== 0) fail('The native projects could not be generated; the lines above say why.');

  const manifest = readFileSync(join(scratch, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
  const ios = readdirSync(join(scratch, 'ios')).find((name) => name.endsWith('.xcodeproj'));
  const permissions = manifest
    .match(/<uses-permission[^>]*>/g)
    .filter((line) => !line.includes('tools:node="remove"'));
  const asksFor = (name, except = 'nothing') =>
    permissions.some((line) => line.includes(name) && !line.includes(except));
  const problems = [
    !manifest.includes('android:allowBackup="false"') &&
      "Android's backup would restore the wallet without usable keys",
    !manifest.includes('android:dataExtractionRules="@xml/secure_store_data_extraction_rules"') &&
      'A move to another Android phone would take the wallet along without usable keys',
    asksFor('SYSTEM_ALERT_WINDOW') && 'Android asks for SYSTEM_ALERT_WINDOW',
    asksFor('_LOCATION"', 'android:maxSdkVersion="32"') &&
      'Android asks for the location beyond Android 12, where a Ledger is found without it',
    !ios && 'There is no iOS project',
  ].filter(Boolean);
  if (problems.length > 0) fail(problems.join('\n'));
  console.log('Both native projects are generated as configured.');
} finally {
  rmSync(scratch, { recursive: true, force: true });
}
