import { startDevnet } from './devnet.ts';

const port = Number(process.env.PORT ?? 4600);

try {
  const { url } = await startDevnet({ port });
  console.log(`The devnet runs at ${url}`);
} catch (error) {
  const taken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
  console.error(
    taken
      ? `Port ${port} is taken: stop what runs there (another devnet?) or choose another with PORT=…`
      : error,
  );
  process.exit(1);
}
