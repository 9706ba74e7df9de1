// Fails if sibling folders, at any depth, import each other in a cycle. Reads dependency-cruiser's JSON output.
import { json } from 'node:stream/consumers';

const { modules } = await json(process.stdin);
const isOurs = (path) => /^(src|devnet)\//.test(path) && !/\.test\./.test(path);

/** folder → imported sibling folder → an example of such an import */
const imports = new Map();
for (const { source, dependencies } of modules.filter(({ source }) => isOurs(source))) {
  for (const { resolved } of dependencies.filter(({ resolved }) => isOurs(resolved))) {
    const [from, to] = [source, resolved].map((path) => path.split('/').slice(0, -1));
    const depth = from.findIndex((name, i) => name !== to[i]);
    if (depth < 0 || depth >= to.length) continue;
    const [folder, sibling] = [from, to].map((names) => names.slice(0, depth + 1).join('/'));
    if (!imports.has(folder)) imports.set(folder, new Map());
    imports.get(folder).set(sibling, `${source} → ${resolved}`);
  }
}

function findCycle(goal, folder, seen = new Set()) {
  for (const [next, example] of imports.get(folder) ?? []) {
    if (next === goal) return [example];
    if (seen.has(next)) continue;
    const rest = findCycle(goal, next, seen.add(next));
    if (rest) return [example, ...rest];
  }
}

for (const folder of imports.keys()) {
  const cycle = findCycle(folder, folder);
  if (!cycle) continue;
  console.error(`${folder} is part of an import cycle:\n  ${cycle.join('\n  ')}`);
  process.exitCode = 1;
}
