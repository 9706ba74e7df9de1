import { startApp } from './src/app/start/startApp';

startApp(() => {
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- an import would run before startApp can handle its errors
  const { main } = require('./src/app/main') as typeof import('./src/app/main');
  return main();
});
