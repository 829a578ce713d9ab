import { observable, runInAction } from "mobx";

type Texts = Readonly<Record<string, string>>;

/** A text that the user has changed. */
export type TextEdit = {
  readonly text: string;
  /** What was there when he began. Nothing where there was no such text. */
  readonly typedOver: string | undefined;
  /** He has been told that others have changed it meanwhile. */
  readonly isOvertaken?: boolean | undefined;
};

const isOvertaken = ({ text, typedOver }: TextEdit, current: string | undefined) =>
  current !== typedOver && current !== text;

/** The changes of a user to some named texts that others may change meanwhile. */
export const createTextEdits = (initial: Texts, kept: Readonly<Record<string, TextEdit>> = {}) => {
  let known = initial;
  const edited = observable.map<string, TextEdit>(kept, { deep: false });

  const replace = (change: (edit: TextEdit, name: string) => TextEdit | undefined) =>
    runInAction(() => {
      for (const [name, edit] of edited) {
        const changed = change(edit, name);

        if (changed) {
          edited.set(name, changed);
        } else {
          edited.delete(name);
        }
      }
    });

  return {
    edited: edited as ReadonlyMap<string, TextEdit>,

    type: (name: string, text: string): void =>
      runInAction(() => {
        if (text === known[name]) {
          edited.delete(name);
        } else {
          edited.set(name, { typedOver: known[name], ...edited.get(name), text });
        }
      }),

    discard: (name: string): void => runInAction(() => void edited.delete(name)),

    /** Takes what others have made of the texts. What the user has changed stays. */
    follow: (current: Texts): void => {
      known = current;
      replace((edit, name) => (edit.text === current[name] ? undefined : edit));
    },

    /** The names of those that others have changed while the user did so, too. */
    findOvertaken: (current: Texts): readonly string[] =>
      [...edited].flatMap(([name, edit]) => (isOvertaken(edit, current[name]) ? [name] : [])),

    /** From now on, the user knows of these. */
    compareWith: (current: Texts): void =>
      replace((edit, name) =>
        isOvertaken(edit, current[name])
          ? { ...edit, typedOver: current[name], isOvertaken: true }
          : edit,
      ),

    /** What the user has typed since stays to be saved. */
    markAsSaved: (saved: Texts): void => {
      known = { ...known, ...saved };
      replace((edit, name) => {
        const text = saved[name];

        return text === undefined
          ? edit
          : edit.text === text
            ? undefined
            : { ...edit, typedOver: text };
      });
    },
  };
};

export type TextEdits = ReturnType<typeof createTextEdits>;
