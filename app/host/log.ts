import type { Logger } from 'winston';
import type { LogRecord } from '../shared/messages';
import type { Configuration } from './configuration';

interface Destination {
  configuration: Configuration;
  useLocalFile: boolean;
  /** The folder of the daily files; one of the person's own, since others have no business there. */
  folder: string;
  userId?: string;
}

export interface Log {
  write(record: LogRecord): void;
  /** Keeps a text, such as a password, out of every later line. */
  hide(secret: string | undefined): void;
}

/** Chooses, for this run, where log records go: a daily file, the configured service, or the console. */
export function createLog({ configuration, useLocalFile, folder, userId }: Destination): Log {
  const { mode, version, logService } = configuration;
  const secrets = new Set<string>();
  const clean = (text: string) => [...secrets].reduce((line, secret) => line.replaceAll(secret, '***'), text);

  let deliver: (record: LogRecord) => void;
  if (mode === 'prod' && logService && !useLocalFile) {
    const { host, token } = logService;
    const address = `https://${host}:8071/?${new URLSearchParams({ token, type: 'elb' })}`;
    deliver = (record) =>
      void fetch(address, {
        method: 'POST',
        body: JSON.stringify({ ...record, user_id: userId, version: `v${version}` }),
      }).catch(() => {});
  } else if (mode === 'prod' || useLocalFile) {
    // Loaded apart from the start, which it would hold up.
    const file = dailyFile(folder).catch(sayUnwritten);
    deliver = ({ message }) => void file.then((logger) => logger?.info(message));
  } else {
    deliver = ({ message }) => console.log(message);
  }

  return {
    write: (record) => deliver({ ...record, message: clean(record.message) }),
    hide(secret) {
      if (!secret) return;
      const inAddress = encodeURIComponent(secret);
      const inJson = JSON.stringify(secret).slice(1, -1);
      for (const form of [secret, inAddress, inJson]) secrets.add(form);
    },
  };
}

const sayUnwritten = ({ message }: Error) => console.error(`Can't write the log: ${message}`);

async function dailyFile(folder: string): Promise<Logger> {
  const { createLogger, format } = await import('winston');
  const { default: DailyRotateFile } = await import('winston-daily-rotate-file');
  const file = new DailyRotateFile({
    dirname: folder,
    filename: 'application-%DATE%.log',
    datePattern: 'YYYY-MM-DD',
    maxSize: '20m',
    maxFiles: '5d',
    zippedArchive: true,
    options: { flags: 'a', mode: 0o600 },
  });
  // The disk may be full. Some errors reach only the stream.
  for (const source of [file, file.logStream]) source.on('error', sayUnwritten);
  const line = format.printf(({ timestamp, level, message }) => `${timestamp} ${level}: ${message}`);
  return createLogger({
    level: 'info',
    format: format.combine(format.timestamp(), line),
    transports: [file],
  });
}
