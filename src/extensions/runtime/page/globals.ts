/*
 * Makes the globals that the code of one extension gets in place of the window's own. Timers,
 * observers and closable classes are wrapped so that starting something puts a stopper into one
 * shared set, and ending it takes the stopper out. `stop` raises a flag and runs the stoppers that
 * are left. Callbacks of timers and observers go through `attributed`, which records whose error
 * was thrown. The window and its location are proxies: the first gives the replaced globals by
 * name, the second refuses to leave the page.
 */
import { make } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import type { AnyFunction, Disposer } from "#core/utilities/values/types.ts";
import { errorAttributionRegistryInjectable } from "./error-attribution.ts";

// An extension has globals of its own in the place of those that start something. So all that it has started
// can be ended when it leaves, and what its callbacks throw is known to be its.

const timerFunctions: readonly {
  readonly name: string;
  readonly cancel?: string;
  readonly repeats?: boolean;
}[] = [
  { name: "setTimeout", cancel: "clearTimeout" },
  { name: "setInterval", cancel: "clearInterval", repeats: true },
  { name: "requestAnimationFrame", cancel: "cancelAnimationFrame" },
  { name: "requestIdleCallback", cancel: "cancelIdleCallback" },
  { name: "queueMicrotask" },
];

const observerClasses = [
  "IntersectionObserver",
  "MutationObserver",
  "PerformanceObserver",
  "ReportingObserver",
  "ResizeObserver",
];

const closableClasses = [
  { name: "AudioContext", close: "close" },
  { name: "BroadcastChannel", close: "close" },
  { name: "EventSource", close: "close" },
  { name: "RTCPeerConnection", close: "close" },
  { name: "WebSocket", close: "close" },
  { name: "Worker", close: "terminate" },
];

/** The names that code has for the window itself. */
const namesOfWindow = ["window", "self", "globalThis", "frames", "global"];

export type ExtensionGlobals = {
  readonly names: readonly string[];
  /** In the order of the names. */
  readonly values: readonly unknown[];
  /** Ends all that was started with them, and lets nothing more start. */
  readonly stop: () => void;
  /** Gives what forgets the callback. */
  readonly whenStopped: (callback: () => void) => Disposer;
};

type Globals = Record<string, unknown>;
type AnyClass = new (...args: readonly unknown[]) => Record<string, AnyFunction>;

export const globalsOfInjectable = make("globals-of-extension", (di) => {
  const { attribute } = di.inject(errorAttributionRegistryInjectable);
  const windowGlobals = globalThis as unknown as Globals;

  return (packageJsonPath: string): ExtensionGlobals => {
    let isStopped = false;
    const stoppers = new Set<() => void>();

    const whenStopped = (callback: () => void): Disposer => {
      // What is started too late ends at once, as the loop in `stop` works on a copy of the set
      // and would miss it.
      if (isStopped) {
        callback();

        return () => {};
      }

      const stopper = () => {
        stoppers.delete(stopper);
        callback();
      };
      stoppers.add(stopper);

      return () => stoppers.delete(stopper);
    };

    const attributed = (value: unknown, beforeCall?: () => void) =>
      isFunction(value)
        ? function (this: unknown, ...args: never[]) {
            beforeCall?.();

            // A callback can still be due after the stop, such as a microtask, which cannot be
            // cancelled. It is dropped here.
            if (isStopped) {
              return;
            }

            try {
              return value.apply(this, args);
            } catch (error) {
              attribute(error, packageJsonPath);
              throw error;
            }
          }
        : value;

    const getTimers = ({ name, cancel, repeats }: (typeof timerFunctions)[number]): Globals => {
      const start = windowGlobals[name] as AnyFunction;
      const end = cancel ? (windowGlobals[cancel] as AnyFunction) : undefined;

      // A function that this environment lacks stays out of the replaced globals, so code that
      // tests for it still finds it absent.
      if (!isFunction(start)) {
        return {};
      }

      if (!cancel || !end) {
        return {
          [name]: (callback: unknown, ...args: readonly unknown[]) =>
            start(attributed(callback), ...args),
        };
      }

      const forgetByHandle = new Map<unknown, Disposer>();

      return {
        [name]: (callback: unknown, ...args: readonly unknown[]) => {
          if (isStopped) {
            return;
          }

          // The callback uses `forget`, which is defined further down. That works because these
          // functions return their handle before they call back. A timeout forgets itself as it
          // fires, while an interval stays known until it is cleared or stopped.
          const handle: unknown = start(
            attributed(callback, () => {
              if (!repeats) {
                forget();
              }
            }),
            ...args,
          );
          const forgetStopper = whenStopped(() => end(handle));

          const forget = () => {
            forgetByHandle.delete(handle);
            forgetStopper();
          };
          forgetByHandle.set(handle, forget);

          return handle;
        },
        [cancel]: (handle: unknown) => {
          forgetByHandle.get(handle)?.();
          end(handle);
        },
      };
    };

    const getObserver = (name: string): Globals => {
      const Original = windowGlobals[name] as AnyClass;

      if (!isFunction(Original)) {
        return {};
      }

      const Observer = class extends Original {
        #forget: Disposer = noop;

        constructor(callback: unknown, ...args: readonly unknown[]) {
          super(attributed(callback), ...args);
        }

        observe(...args: readonly unknown[]) {
          // An observer has one stopper however many targets it watches: observing `a` and then
          // `b` drops the stopper of the first call and adds another. That is enough, as
          // `disconnect` ends both.
          this.#forget();
          super.observe?.(...args);
          this.#forget = whenStopped(() => this.disconnect());
        }

        disconnect() {
          this.#forget();
          super.disconnect?.();
        }
      };

      return { [name]: Object.defineProperty(Observer, "name", { value: name }) };
    };

    const getClosable = ({ name, close }: (typeof closableClasses)[number]): Globals => {
      const Original = windowGlobals[name] as AnyClass;

      if (!isFunction(Original)) {
        return {};
      }

      const Closable = class extends Original {
        constructor(...args: readonly unknown[]) {
          super(...args);
          // `close` holds the name of the method that ends the object, such as `terminate` for a
          // `Worker`. After a stop it is called at once, on the object just made.
          const forget = whenStopped(() => this[close]?.());
          // It may also be closed from the other end.
          this.addEventListener?.("close", forget);
        }
      };

      return { [name]: Object.defineProperty(Closable, "name", { value: name }) };
    };

    const replaced: Globals = Object.assign(
      {
        // Libraries ask for it.
        process: { env: { NODE_ENV: "production" }, browser: true },
        location: locationForExtensions,
        close: closeWindow,
      },
      ...timerFunctions.map(getTimers),
      ...observerClasses.map(getObserver),
      ...closableClasses.map(getClosable),
    );

    const windowOfExtension = getWindowWith(replaced);

    // The proxy looks into `replaced` at each read, so names added now are seen too:
    // `window.self.setTimeout` also gives the wrapped timer. They have to be in before the names
    // and values are taken below.
    for (const name of namesOfWindow) {
      replaced[name] = windowOfExtension;
    }

    return {
      names: Object.keys(replaced),
      values: Object.values(replaced),
      stop: () => {
        // The flag comes first, so a stopper that starts something cannot add to the set. The loop
        // runs over a copy because stoppers delete themselves from the set.
        isStopped = true;

        for (const stopper of [...stoppers]) {
          stopper();
        }
      },
      whenStopped,
    };
  };
});

const leavePage = () => {
  throw new Error("Ostrel lets no extension reload its window, or lead it elsewhere.");
};

/** Ostrel quits with its last window, and would do so at each start. */
const closeWindow = () => {
  throw new Error("Ostrel lets no extension close its window.");
};

/** Code that is made for a page of its own may reload that as it starts, and would do so without end. */
const locationForExtensions = new Proxy<object>(
  {},
  {
    // The target is an empty object because a proxy must give the fixed properties of its target
    // as they are, and `assign`, `reload` and `replace` are fixed on the real location.
    has: (_, name) => name in location,
    get: (_, name) => {
      if (name === "assign" || name === "reload" || name === "replace") {
        return leavePage;
      }

      // The real location is the receiver, since its getters and methods refuse another `this`.
      const value: unknown = Reflect.get(location, name, location);

      return isFunction(value) ? value.bind(location as never) : value;
    },
    // A new hash stays on the page. Setting anything else, such as `href`, throws.
    set: (_, name, value) =>
      name === "hash" ? Reflect.set(location, name, value, location) : leavePage(),
  },
);

/** The window, but for what is replaced in it. Libraries write `window.setTimeout`. */
const getWindowWith = (replaced: Globals) => {
  const bound = new Map<unknown, unknown>();

  return new Proxy(window, {
    get: (target, name) => {
      if (typeof name === "string" && Object.hasOwn(replaced, name)) {
        return replaced[name];
      }

      // Getters of the window, such as that of `document`, need the window itself as `this`, and
      // would throw with the proxy as receiver. Bound functions are kept, so two reads of
      // `window.fetch` give the same function and comparisons hold.
      const value: unknown = Reflect.get(target, name, target);

      // The window's own functions work on nothing else. Classes are left as they are.
      return isFunction(value) && !Object.hasOwn(value, "prototype")
        ? getOrInsertWith(bound, value, () => value.bind(target as never))
        : value;
    },
    // Assigning to `window.location` would load another page, just as setting its `href` would, so
    // it throws as well. Other writes reach the real window.
    set: (target, name, value) =>
      name === "location" ? leavePage() : Reflect.set(target, name, value, target),
  });
};
