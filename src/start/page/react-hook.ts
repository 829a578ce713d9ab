/** A component on the screen as React knows it, under React's own names. */
export type Fiber = {
  readonly flags: number;
  readonly type: { readonly displayName?: string; readonly name?: string } | string | null;
  /** The same component as it was drawn before. */
  readonly alternate: Fiber | null;
  readonly child: Fiber | null;
  readonly sibling: Fiber | null;
};

type ReactHook = {
  readonly supportsFiber: true;
  readonly inject: () => number;
  /** Called after every drawing, once it is there. */
  onCommitFiberRoot?: (rendererId: number, root: { readonly current: Fiber }) => void;
};

// React looks for it only as it is loaded, so this module is loaded before.
export const reactHook: ReactHook = { supportsFiber: true, inject: () => 1 };
Object.assign(globalThis, { __REACT_DEVTOOLS_GLOBAL_HOOK__: reactHook });
