import { textsLostBySigningOutInjectionToken } from "#account/contracts.ts";
import { make } from "#core/container/injectable.ts";

/** What a question says, and how it is asked, before the user's account goes: nothing where no text would go with it. */
export const warnOfLostTextsInjectable = make("warn-of-lost-texts", (di) => async () => {
  const unsaved = await Promise.all(
    di.injectMany(textsLostBySigningOutInjectionToken).map((getNames) => getNames()),
  );
  const names = unsaved.flat();

  return names.length > 0
    ? {
        message: `What you have typed in "${names.join('", "')}" isn't saved.`,
        // One more key must not lose it.
        okButtonProps: { autoFocus: false },
        cancelButtonProps: { autoFocus: true },
      }
    : undefined;
});
