// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Account, differences } from './account';
import { checkFields, signUpFields } from './checks';
import { openLoginForm } from './loginForm';
import type { AccountService, Records } from './service';

const person = {
  firstName: 'Ann',
  lastName: 'Lee',
  organization: 'Lab',
  email: 'ann@example.org',
  password: 'long enough',
  confirmation: 'long enough',
};

/** A cloud and a settings store in memory. */
function fakes() {
  const documents = new Map<string, object>();
  const kept = new Map<string, unknown>([['market', { markets: [{ name: 'a' }] }]]);
  const passwords = new Map<string, string>();
  let signedIn: string | undefined;
  const enter = (email: string) => {
    signedIn = `id of ${email}`;
    return signedIn;
  };
  const service: AccountService = {
    async signUp(email, password) {
      if (passwords.has(email)) throw new Error('Cloud: auth/email-already-in-use (400)');
      passwords.set(email, password);
      return enter(email);
    },
    async signIn(email, password) {
      if (passwords.get(email) !== password) throw new Error('Wrong password');
      return enter(email);
    },
    async resume() {
      if (!signedIn) throw new Error('Nobody is signed in');
      return signedIn;
    },
    async signOut() {
      signedIn = undefined;
    },
    read: async (collection, id) => documents.get(`${collection}/${id}`),
    write: async (collection, id, record) => void documents.set(`${collection}/${id}`, record),
  };
  const records: Records = {
    get: async (key) => kept.get(key) as object | undefined,
    set: async (key, value) => void kept.set(key, value),
  };
  return { documents, kept, service, records, account: new Account(service, records) };
}

let said: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  said = vi.spyOn(console, 'log').mockImplementation(() => undefined);
});
afterEach(() => vi.restoreAllMocks());

test.each([
  [{}, []],
  [{ password: 'short', confirmation: 'short' }, ['Password must be at least 8 characters']],
  [{ confirmation: 'other' }, ['Confirm Password is not equal to the password']],
  [
    { firstName: 'A', email: 'ann' },
    ['First Name must be at least 2 characters', 'Email is not a valid email'],
  ],
  [{ organization: ' ' }, ["Organization can't be blank"]],
])('a sign-up with %j is told %j', (changed, faults) => {
  expect(checkFields(signUpFields, { ...person, ...changed })).toEqual(faults);
});

test('an account is made once, takes the list of markets at the first sign-in, and is left again', async () => {
  const { account, documents, kept, service } = fakes();
  expect(await account.signUp(person)).toMatchObject({ displayName: 'Ann', fillName: 'Ann Lee' });
  expect(JSON.stringify([...documents.values()])).not.toContain(person.password);
  await expect(account.signUp(person)).rejects.toThrow(/^Error: Email already in use$/);
  expect(documents.has('market/id of ann@example.org')).toBe(false);

  await account.logIn(person.email, person.password);
  expect(documents.get('market/id of ann@example.org')).toEqual(kept.get('market'));
  kept.set('market', { markets: [{ name: 'b' }] });
  expect(await account.resume()).toMatchObject({ displayName: 'Ann' });
  expect(said).toHaveBeenLastCalledWith('Market is different', ['/markets/0/name']);
  expect(documents.get('market/id of ann@example.org')).toEqual({ markets: [{ name: 'a' }] });

  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.spyOn(service, 'read').mockRejectedValueOnce(new Error('No connection'));
  expect(await account.resume()).toMatchObject({ displayName: 'Ann' });

  await account.logOut();
  expect(await account.resume()).toBeUndefined();
  await expect(account.logIn(person.email, 'wrong')).rejects.toThrow('Wrong password');
});

test('lists are the same whatever the order of their fields', () => {
  expect(differences({ a: 1, b: [{ c: null }] }, { b: [{ c: null }], a: 1 })).toEqual([]);
});

test('the form says what is wrong before it asks the service', async () => {
  const { account } = fakes();
  const signedIn = openLoginForm(account);
  const find = (selector: string) => document.querySelector(`#loginForm ${selector}`) as HTMLInputElement;
  find('button[type=button]').click();
  for (const [name, value] of Object.entries(person)) find(`[name=${name}]`).value = value;
  find('[name=password]').value = 'short';
  const submit = () => find('form').dispatchEvent(new Event('submit', { cancelable: true }));
  expect(find('.check').textContent).toBe('I agree with Terms and Privacy');
  submit();
  expect(find('ul').textContent).toContain('Password must be at least 8 characters');
  find('[name=password]').value = person.password;
  submit();
  expect(await signedIn).toMatchObject({ email: person.email });
});
