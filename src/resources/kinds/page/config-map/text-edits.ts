import { observable, runInAction } from "mobx";

type Texts = Readonly<Record<string, string>>;

/** The changes of a user to some named texts that others may change meanwhile. */
export const createTextEdits = (initial: Texts, kept: Texts = {}) => {
  let known = initial;
  const edited = observable.map<string, string>(kept, { deep: false });

  return {
    edited: edited as ReadonlyMap<string, string>,

    type: (name: string, text: string): void =>
      runInAction(() => {
        if (text === known[name]) {
          edited.delete(name);
        } else {
          edited.set(name, text);
        }
      }),

    /** Takes what others have made of the texts. What the user has changed stays, as long as it has a place. */
    follow: (current: Texts): void =>
      runInAction(() => {
        known = current;

        for (const [name, text] of edited) {
          if (!(name in current) || current[name] === text) {
            edited.delete(name);
          }
        }
      }),

    /** What the user has typed since stays to be saved. */
    markAsSaved: (saved: Texts): void =>
      runInAction(() => {
        known = { ...known, ...saved };

        for (const [name, text] of Object.entries(saved)) {
          if (edited.get(name) === text) {
            edited.delete(name);
          }
        }
      }),
  };
};

export type TextEdits = ReturnType<typeof createTextEdits>;
