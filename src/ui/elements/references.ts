import type { Ref } from "react";
import type { Refs } from "./plugin.ts";

/** Hands an element to everybody who wants it, each once, and tells them when it goes away. */
export type References = {
  /** May be called at any time: whoever is new is handed the element at once. */
  readonly setRefs: (refs: Refs<HTMLElement>) => void;
  /** For React. Gives nothing back, as React would take a function for what to do in the end. */
  readonly setElement: (element: HTMLElement | null) => void;
};

export const createReferences = (): References => {
  const releases = new Map<Ref<HTMLElement>, () => void>();
  let refs: ReadonlySet<Ref<HTMLElement>> = new Set();
  let element: HTMLElement | null = null;

  const update = () => {
    for (const [ref, release] of releases) {
      if (!element || !refs.has(ref)) {
        releases.delete(ref);
        release();
      }
    }

    for (const ref of element ? refs : []) {
      if (element && !releases.has(ref)) {
        releases.set(ref, handOver(element, ref));
      }
    }
  };

  return {
    setRefs: (given) => {
      refs = new Set(flatten(given));
      update();
    },
    setElement: (given) => {
      element = given;
      update();
    },
  };
};

const flatten = (refs: Refs<HTMLElement>): readonly Ref<HTMLElement>[] =>
  Array.isArray(refs) ? refs.flatMap(flatten) : refs ? [refs as Ref<HTMLElement>] : [];

const handOver = (element: HTMLElement, ref: Ref<HTMLElement>): (() => void) => {
  if (typeof ref === "function") {
    const release = ref(element);

    return typeof release === "function" ? release : () => ref(null);
  }

  if (ref) {
    ref.current = element;
  }

  return () => {
    if (ref) ref.current = null;
  };
};
