/*
 * Ties the listeners that an extension adds to the window, the document, its root or its body to a
 * signal of that extension. `start` puts other `addEventListener` and `removeEventListener`
 * functions on these four objects, and the stack then tells who calls. `removeAllOf` aborts the
 * signal, on which the browser drops the listeners. Those of other code pass through unchanged.
 */
import { make } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import {
  errorAttributionRegistryInjectable,
  extensionOfStackInjectable,
} from "./error-attribution.ts";

type Listener = EventListenerOrEventListenerObject | null;

/**
 * The listeners that extensions have beyond their own elements, which outlive them. So these sources look who listens,
 * and `removeAllOf` ends what an extension has left.
 */
export const listenersOfExtensionsInjectable = make("listeners-of-extensions", (di) => {
  const extensionOfStack = di.inject(extensionOfStackInjectable);
  const { attribute } = di.inject(errorAttributionRegistryInjectable);
  const endings = new Map<string, AbortController>();
  const attributedListeners = new WeakMap<object, EventListener>();
  let isWatching = false;

  // A listener gets the same wrapper again at a later call. So the browser still ignores one that
  // is added twice, and `removeEventListener` can find what it has to remove.
  const getAttributed = (listener: NonNullable<Listener>, packageJsonPath: string) =>
    getOrInsertWith(
      attributedListeners,
      listener,
      () =>
        function (this: unknown, event) {
          try {
            return isFunction(listener) ? listener.call(this, event) : listener.handleEvent(event);
          } catch (error) {
            attribute(error, packageJsonPath);
            throw error;
          }
        },
    );

  const watch = (source: EventTarget) => {
    const { addEventListener, removeEventListener } = source;

    source.addEventListener = (
      type: string,
      listener: Listener,
      options: boolean | AddEventListenerOptions = {},
    ) => {
      const packageJsonPath = listener && extensionOfStack(getCaller(source.addEventListener));

      if (!packageJsonPath) {
        addEventListener.call(source, type, listener, options);

        return;
      }

      const { signal } = getOrInsertWith(endings, packageJsonPath, () => new AbortController());
      // A boolean is the short form of the options: `true` becomes `{ capture: true }`. A signal
      // that the caller gave is joined with that of the extension, so either ends the listener.
      const asked = typeof options === "boolean" ? { capture: options } : options;

      addEventListener.call(source, type, getAttributed(listener, packageJsonPath), {
        ...asked,
        signal: AbortSignal.any([signal, ...(asked.signal ? [asked.signal] : [])]),
      });
    };

    source.removeEventListener = (type: string, listener: Listener, options) => {
      removeEventListener.call(source, type, listener, options);
      removeEventListener.call(
        source,
        type,
        (listener && attributedListeners.get(listener)) ?? null,
        options,
      );
    };
  };

  return {
    /** From the first extension on. */
    start: () => {
      // A second round would wrap the wrappers.
      if (!isWatching) {
        isWatching = true;
        [window, document, document.documentElement, document.body].forEach(watch);
      }
    },
    removeAllOf: (packageJsonPath: string) => {
      endings.get(packageJsonPath)?.abort();
      // The next listener gets a new controller, since one added with an aborted signal would
      // never be heard.
      endings.delete(packageJsonPath);
    },
  };
});

const engine = Error as unknown as {
  stackTraceLimit: number;
  readonly captureStackTrace: (trace: object, called: object) => void;
};

/** The line of a trace that tells who called a function. */
const getCaller = (called: object): string => {
  const { stackTraceLimit } = engine;
  const trace = { stack: "" };
  engine.stackTraceLimit = 1;
  // This leaves out `called` and the frames above it, so with a limit of one the trace holds just
  // the frame of its caller. The limit counts for all errors, and so is put back at once.
  engine.captureStackTrace(trace, called);
  engine.stackTraceLimit = stackTraceLimit;

  return trace.stack;
};
