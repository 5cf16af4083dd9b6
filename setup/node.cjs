// biome-ignore-all lint/style/useNodejsImportProtocol: old versions don't know it.
// Comes before everything else, in words that the oldest Node understands: it would stumble over the rest.
var readFileSync = require('fs').readFileSync;
var join = require('path').join;

var wanted = JSON.parse(readFileSync(join(__dirname, '../package.json'), 'utf8')).engines.node.slice(2);
if (process.version.slice(1).localeCompare(wanted, 'en', { numeric: true }) < 0) {
  console.error(
    'This needs Node ' +
      wanted +
      ' or newer, and runs on ' +
      process.version +
      '. Get it from https://nodejs.org.',
  );
  process.exit(1);
}
