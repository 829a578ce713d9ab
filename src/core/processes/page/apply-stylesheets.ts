/*
 * Mirrors the registered stylesheets into style elements in the head of the page. A MobX autorun
 * reads the computed list and calls `apply` at once and again whenever the list changes. The
 * elements carry the id of their stylesheet in an attribute, by which `apply` finds them again, so
 * it keeps no state of its own.
 */
import { autorun } from "mobx";
import { beforeFrameStartsFirstInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type Stylesheet, stylesheetInjectionToken } from "#core/stylesheets/contracts.ts";

const idAttribute = "data-ostrel-stylesheet";

const apply = (stylesheets: readonly Stylesheet[]) => {
  // Style elements without the attribute are not selected and so stay untouched.
  const elements = new Map(
    Array.from(document.head.querySelectorAll(`style[${idAttribute}]`), (element) => [
      element.getAttribute(idAttribute),
      element,
    ]),
  );

  for (const { id, css } of stylesheets) {
    let element = elements.get(id);
    // What is still in the map after the loop has no stylesheet any more and is removed.
    elements.delete(id);

    if (!element) {
      element = document.createElement("style");
      element.setAttribute(idAttribute, id);
      document.head.append(element);
    }

    // Setting even the same text would make the browser parse the stylesheet again.
    if (element.textContent !== css) {
      element.textContent = css;
    }
  }

  for (const element of elements.values()) {
    element.remove();
  }
};

/** Keeps the stylesheets of all features in the page. */
export const applyStylesheetsInjectable = getInjectable({
  id: "apply-stylesheets",
  injectionToken: beforeFrameStartsFirstInjectionToken,
  instantiate: (di) => {
    const stylesheets = di.inject(computedInjectManyInjectionToken)(stylesheetInjectionToken);

    return {
      run: () => {
        // For as long as there is a page.
        autorun(() => apply(stylesheets.get()));
      },
    };
  },
});
