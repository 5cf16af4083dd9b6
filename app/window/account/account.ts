import type { AccountService, Profile, Records, User } from './service';

export type SignUp = Omit<Profile, 'id'> & { password: string };

const userOf = ({ firstName, lastName, email, id }: Omit<Profile, 'organization'>): User => ({
  email,
  displayName: firstName,
  fillName: `${firstName} ${lastName}`,
  uid: id,
});

/** A person's account. Nothing in the program opens it yet: it waits for a service to stand on. */
export class Account {
  constructor(
    private readonly service: AccountService,
    private readonly records: Records,
  ) {}

  async signUp({ firstName, lastName, email, organization, password }: SignUp): Promise<User> {
    await this.records.set('user', undefined);
    const id = await this.service.signUp(email, password).catch((error: Error) => {
      const inUse = error.message.includes('auth/email-already-in-use');
      throw inUse ? new Error('Error: Email already in use') : error;
    });
    const profile: Profile = { firstName, lastName, email, organization, id };
    await this.service.write('users', id, profile);
    return this.remember(userOf(profile));
  }

  async logIn(email: string, password: string): Promise<User> {
    await this.records.set('user', undefined);
    const id = await this.service.signIn(email, password);
    const profile = (await this.service.read('users', id)) as Profile | undefined;
    const user = await this.remember(userOf({ firstName: email, lastName: '', ...profile, email, id }));
    await this.compareMarkets(id);
    return user;
  }

  /** The person who was signed in when the program ended; nobody when the service has forgotten them. */
  async resume(): Promise<User | undefined> {
    const user = (await this.records.get('user')) as User | undefined;
    if (!user) return undefined;
    const id = await this.service.resume().catch(() => undefined);
    if (id === undefined) {
      await this.logOut();
      return undefined;
    }
    await this.compareMarkets(id);
    return user;
  }

  async logOut() {
    await this.records.set('user', undefined);
    await this.service.signOut();
  }

  private async remember(user: User) {
    await this.records.set('user', user);
    return user;
  }

  /**
   * Leaves a copy of the list of markets with the account. Where there is one, it only says what differs. The person
   * is signed in whatever comes of it.
   */
  private async compareMarkets(id: string) {
    try {
      const here = (await this.records.get('market')) ?? {};
      const there = await this.service.read('market', id);
      if (!there) return void this.service.write('market', id, here).catch(console.warn);
      const differing = differences(here, there);
      if (differing.length) console.log('Market is different', differing);
      else console.log('Markets are identical');
    } catch (error) {
      console.warn(error);
    }
  }
}

/** The places at which two JSON values are not the same. */
export function differences(one: unknown, other: unknown, place = ''): string[] {
  if (!isRecord(one) || !isRecord(other)) return one === other ? [] : [place];
  const keys = new Set([...Object.keys(one), ...Object.keys(other)]);
  return [...keys].flatMap((key) => differences(one[key], other[key], `${place}/${key}`));
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;
