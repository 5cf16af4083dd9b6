import { element } from '../../shell/page/element';
import { askInBox, makeContent } from '../frame/formBox';

/** What to choose from: a list beside the page, which an installation may change. */
async function readEncodings(): Promise<string[]> {
  try {
    const list: { enc: string }[] = await (await fetch('encodings.JSON')).json();
    return list.map(({ enc }) => enc);
  } catch {
    console.error('An error has occurred while loading file encodings.');
    return ['UTF-16', 'latin1', 'cp1252', 'other'];
  }
}

/** The call that failed, from R's text about it. */
function failedCall(error: string): string {
  const [, after = ''] = error.split('Error opening file:');
  return after.slice(4).trim();
}

/** Tells that a file could not be read and asks for another encoding to try. */
export async function chooseOtherEncoding({ error }: { error: string }): Promise<string | null> {
  const content = makeContent(`
    <p>Error opening the file using:</p>
    <pre></pre>
    <p>This is likely due to mismatch between current system encoding and the file you want to open.
      You may try to open the file by choosing one of the encoding from the drop down list.
      If you do not see the encoding of your choice then select "other" from the drop down and enter the
      encoding in the text field.</p>
    <div class="field"><label for="fileEncoding">Encoding</label><select id="fileEncoding"></select></div>
    <div class="field" hidden><label for="otherEncoding">Other</label><input id="otherEncoding"></div>`);
  (content.querySelector('pre') as HTMLElement).textContent = failedCall(error);
  const list = content.querySelector('select') as HTMLSelectElement;
  const other = content.querySelector('input') as HTMLInputElement;
  list.append(...(await readEncodings()).map((name) => element('option', { value: name }, name)));
  list.addEventListener('change', () => {
    const free = list.value === 'other';
    (other.parentElement as HTMLElement).hidden = !free;
    other.required = free;
  });

  const agreed = await askInBox({
    id: 'fileEncodingModalCenter',
    title: 'Select file encoding',
    content,
    agree: 'Retry',
  });
  if (!agreed) return null;
  return list.value === 'other' ? other.value : list.value;
}
