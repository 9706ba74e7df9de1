// Refuses sibling folders, at any depth, that import each other in a loop. Reads dependency-cruiser's JSON.
import { json } from 'node:stream/consumers';

const { modules } = await json(process.stdin);
const isOurs = (path) => /^(src|devnet)\//.test(path) && !/\.test\./.test(path);

/** folder → sibling folder → one import that leads there */
const steps = new Map();
for (const { source, dependencies } of modules.filter(({ source }) => isOurs(source))) {
  for (const { resolved } of dependencies.filter(({ resolved }) => isOurs(resolved))) {
    const [from, to] = [source, resolved].map((path) => path.split('/').slice(0, -1));
    const depth = from.findIndex((name, i) => name !== to[i]);
    if (depth < 0 || depth >= to.length) continue;
    const [folder, sibling] = [from, to].map((names) => names.slice(0, depth + 1).join('/'));
    if (!steps.has(folder)) steps.set(folder, new Map());
    steps.get(folder).set(sibling, `${source} → ${resolved}`);
  }
}

function wayBack(goal, folder, seen = new Set()) {
  for (const [next, example] of steps.get(folder) ?? []) {
    if (next === goal) return [example];
    if (seen.has(next)) continue;
    const rest = wayBack(goal, next, seen.add(next));
    if (rest) return [example, ...rest];
  }
}

for (const folder of steps.keys()) {
  const loop = wayBack(folder, folder);
  if (!loop) continue;
  console.error(`${folder} is in a loop of folders:\n  ${loop.join('\n  ')}`);
  process.exitCode = 1;
}
