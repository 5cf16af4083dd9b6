import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { chmod, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Store } from '../store';

/** The system's own store, asked for when it is first needed. Where it has none, its calls fail. */
async function systemEntry(name: string) {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // The other store of Linux forgets everything when the machine stops.
  return new AsyncEntry('Kivora Statistics', name, { linux: { store: 'secret-service' } });
}

/**
 * Keeps secrets by name in the system's credential store. Where there is none, or it has no room, they lie encrypted
 * beside the person's data, with a key that only they can read.
 */
export class Credentials {
  constructor(
    private readonly folder: string,
    private readonly entry: typeof systemEntry = systemEntry,
  ) {}

  async set(name: string, secret: string): Promise<void> {
    await this.delete(name);
    try {
      await (await this.entry(name)).setPassword(secret);
    } catch {
      const start = randomBytes(12);
      const cipher = createCipheriv('aes-256-gcm', await this.key(), start);
      const sealed = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()]);
      const parts = [start, cipher.getAuthTag(), sealed].map((part) => part.toString('base64'));
      await (await this.file()).set({ [name]: parts });
    }
  }

  async get(name: string): Promise<string | undefined> {
    const found = await this.entry(name)
      .then((entry) => entry.getPassword())
      .catch(() => null);
    if (found) return found;
    const parts = (await this.file()).get(name) as string[] | undefined;
    if (!parts) return undefined;
    const [start, tag, sealed] = parts.map((part) => Buffer.from(part, 'base64')) as [Buffer, Buffer, Buffer];
    const decipher = createDecipheriv('aes-256-gcm', await this.key(), start).setAuthTag(tag);
    return Buffer.concat([decipher.update(sealed), decipher.final()]).toString('utf8');
  }

  async delete(name: string): Promise<void> {
    await this.entry(name)
      .then((entry) => entry.deletePassword())
      .catch(() => false);
    const file = await this.file();
    if (file.get(name)) await file.delete(name);
  }

  private file = () => Store.open(join(this.folder, 'credentials.json'));

  private async key(): Promise<Buffer> {
    const path = join(this.folder, 'credentials.key');
    if (!existsSync(path)) await writeFile(path, randomBytes(32), { mode: 0o600 });
    await chmod(path, 0o600);
    return readFile(path);
  }
}
