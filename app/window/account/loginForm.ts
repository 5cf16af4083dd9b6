import { openDialog } from '../../shell/page/boxes';
import { element } from '../../shell/page/element';
import type { Account, SignUp } from './account';
import { checkFields, type Field, logInFields, signUpFields } from './checks';
import type { User } from './service';

interface Panel {
  title: string;
  fields: Field[];
  /** What stands below the fields. */
  below?: () => HTMLElement;
  act(values: Record<string, string>): Promise<User | undefined>;
  /** The way to another panel. */
  instead?: { question: string; label: string; panel: () => Panel };
}

/** Lets the person sign in, sign up or sign out; gives who is signed in then. */
export function openLoginForm(account: Account, user?: User): Promise<User | undefined> {
  const logIn = (): Panel => ({
    title: 'Log in',
    fields: logInFields,
    act: ({ email = '', password = '' }) => account.logIn(email, password),
    instead: { question: "Don't have an account?", label: 'Sign up', panel: signUp },
  });
  const signUp = (): Panel => ({
    title: 'Sign up',
    fields: signUpFields,
    below: terms,
    act: (person) => account.signUp(person as unknown as SignUp),
    instead: { question: 'Already have an account?', label: 'Log in', panel: logIn },
  });
  const logOut: Panel = {
    title: 'Logout',
    fields: [],
    act: async () => void (await account.logOut()),
  };

  const dialog = element('dialog', { id: 'loginForm', className: 'box form-box', ariaLabel: 'Account' });
  let now = user;
  const show = (panel: Panel) =>
    dialog.replaceChildren(
      makeForm(panel, show, (signedIn) => {
        now = signedIn;
        dialog.close();
      }),
    );
  show(user ? logOut : logIn());
  return new Promise((closed) => openDialog(dialog, () => closed(now)));
}

/** The links have nowhere to lead yet. */
const terms = () =>
  element(
    'label',
    { className: 'check' },
    element('input', { type: 'checkbox', name: 'terms' }),
    element('span', {}, 'I agree with ', element('a', {}, 'Terms'), ' and ', element('a', {}, 'Privacy')),
  );

function makeForm(panel: Panel, show: (panel: Panel) => void, done: (user?: User) => void) {
  const { title, fields, below, act, instead } = panel;
  const boxes = fields.map(({ name, label, type }) =>
    element(
      'label',
      { className: 'field' },
      element('b', {}, label),
      element('input', { name, type: type === 'password' ? type : 'text' }),
    ),
  );
  const alert = element('ul', { role: 'alert', hidden: true });
  const button = element('button', { className: 'button primary' }, title);
  const say = (faults: string[]) => {
    alert.replaceChildren(...faults.map((fault) => element('li', {}, fault)));
    alert.hidden = !faults.length;
  };
  const content = [element('h2', {}, title), alert, ...boxes, ...(below ? [below()] : []), button];
  const form = element('form', { noValidate: true }, ...content);
  if (instead) {
    const other = element('button', { type: 'button', className: 'button' }, instead.label);
    other.addEventListener('click', () => show(instead.panel()));
    form.append(element('p', {}, `${instead.question} `, other));
  }
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    const values = Object.fromEntries(new FormData(form)) as Record<string, string>;
    const faults = checkFields(fields, values);
    say(faults);
    if (faults.length) return;
    button.disabled = true;
    await act(values).then(done, (error: Error) => say([error.message]));
    button.disabled = false;
  });
  return form;
}
