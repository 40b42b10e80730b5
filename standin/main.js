// Command line: starts the service and prints its addresses as one JSON line.
import { startService } from './service.js';

const numbers = new Set(['port', 'mediaPort']);
const options = {};
const args = process.argv.slice(2);
while (args.length) {
  const name = args
    .shift()
    .replace(/^--/, '')
    .replace(/-(.)/g, (_, letter) => letter.toUpperCase());
  if (!['port', 'mediaPort', 'secret'].includes(name) || !args.length) {
    console.error('usage: node main.js [--port N] [--media-port N] [--secret TEXT]');
    process.exit(2);
  }
  const value = args.shift();
  options[name] = numbers.has(name) ? Number(value) : value;
}

const service = await startService(options);
console.log(JSON.stringify(service.addresses));

for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, async () => {
    await service.close();
    process.exit(0);
  });
}
