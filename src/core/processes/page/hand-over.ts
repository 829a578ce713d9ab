import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";

/** A field takes what the user types as he leaves it, and he is still in this one. */
const leaveField = () => {
  const field = document.activeElement;

  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) {
    field.blur();
    // The page may stay.
    field.focus({ preventScroll: true });
  }
};

/** Sends to main all that this page has not written yet. */
export const handOverInjectable = make("hand-over", (di) => {
  const start = di.inject(withOrphanPromiseForInjectionToken)("hand-over-before-unload")(
    (handOver: () => void) => handOver(),
  );

  return (): void => {
    leaveField();
    di.injectMany(handOverBeforeUnloadInjectionToken).forEach(start);
  };
});
