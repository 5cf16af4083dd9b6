export interface Field {
  name: string;
  label: string;
  type?: 'email' | 'password';
  least?: number;
  /** The field that this one repeats. */
  repeats?: string;
}

export const signUpFields: Field[] = [
  { name: 'firstName', label: 'First Name', least: 2 },
  { name: 'lastName', label: 'Last Name', least: 2 },
  { name: 'organization', label: 'Organization', least: 2 },
  { name: 'email', label: 'Email', type: 'email' },
  { name: 'password', label: 'Password', type: 'password', least: 8 },
  { name: 'confirmation', label: 'Confirm Password', type: 'password', repeats: 'password' },
];

export const logInFields: Field[] = [
  { name: 'email', label: 'Email', type: 'email' },
  { name: 'password', label: 'Password', type: 'password' },
];

/** What is wrong with the values of a form, one line a field. */
export function checkFields(fields: Field[], values: Record<string, string>): string[] {
  const fault = ({ name, type, least = 0, repeats }: Field) => {
    const value = values[name] ?? '';
    if (!value.trim()) return "can't be blank";
    if (type === 'email' && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(value)) return 'is not a valid email';
    if (value.length < least) return `must be at least ${least} characters`;
    return repeats && value !== values[repeats] ? 'is not equal to the password' : undefined;
  };
  return fields.flatMap((field) => {
    const found = fault(field);
    return found ? `${field.label} ${found}` : [];
  });
}
