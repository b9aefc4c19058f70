interface Question {
  title: string;
  /** What it's for. */
  text: string;
  yes: string;
  no: string;
  /** What the person may write, as it was last; absent where a yes will do. */
  name?: string;
}

let open: HTMLDialogElement | undefined;

/** Asks the person at the page, in a box that looks like the player's own. Answers what was written; nothing for a no. */
export function askReader({ title, text, yes, no, name }: Question): Promise<string | undefined> {
  if (open) return Promise.resolve(undefined);
  const box = document.createElement('dialog');
  const form = document.createElement('form');
  const answer = document.createElement('input');
  form.method = 'dialog';
  form.append(part('h2', title), part('p', text));
  if (name !== undefined) {
    Object.assign(answer, { value: name, maxLength: 24, autocomplete: 'nickname' });
    answer.setAttribute('aria-label', title);
    form.append(answer);
  }
  const refuse = part('button', no);
  // Enter is a yes.
  refuse.type = 'button';
  refuse.onclick = () => box.close();
  const accept = part('button', yes);
  accept.value = 'yes';
  form.append(refuse, accept);
  box.append(form);
  // The player has keys of its own.
  for (const key of ['keydown', 'keyup']) box.addEventListener(key, event => event.stopPropagation());
  document.body.append(box);
  open = box;
  box.showModal();
  (name === undefined ? accept : answer).focus();
  answer.select();
  return new Promise(resolve => {
    box.onclose = () => {
      open = undefined;
      box.remove();
      resolve(box.returnValue === 'yes' ? answer.value : undefined);
    };
  });
}

/** A no, given by a phone's own way back; false when nothing is asked. */
export function leaveQuestion(): boolean {
  const isAsked = open !== undefined;
  open?.close();
  return isAsked;
}

function part<K extends 'h2' | 'p' | 'button'>(kind: K, text: string): HTMLElementTagNameMap[K] {
  const element = document.createElement(kind);
  element.textContent = text;
  return element;
}
