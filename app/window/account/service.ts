/** The cloud behind an account: who someone is, and a document store with one record a person. */
export interface AccountService {
  /** These three give the person's id, and fail with a message that can be shown. */
  signUp(email: string, password: string): Promise<string>;
  signIn(email: string, password: string): Promise<string>;
  /** Goes on with the last sign-in, if the service still knows it. */
  resume(): Promise<string>;
  signOut(): Promise<void>;
  read(collection: 'users' | 'market', id: string): Promise<object | undefined>;
  write(collection: 'users' | 'market', id: string, record: object): Promise<void>;
}

export interface Profile {
  firstName: string;
  lastName: string;
  email: string;
  organization: string;
  id: string;
}

/** What this machine remembers of the person; the sign-in itself is the service's. */
export interface User {
  email: string;
  displayName: string;
  fillName: string;
  uid: string;
}

/** Where the program keeps its records. */
export interface Records {
  get(key: 'user' | 'market'): Promise<object | undefined>;
  set(key: 'user', value: User | undefined): Promise<void>;
}
