import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// Keys and mouse buttons that act in the whole window, or in a part of the page that marks itself by
// `KeyboardMouseShortcutScope`.

/** A modifier that is `true` has to be held, one that is `false` must not be. Others don't matter. */
type Modifiers<Name extends string> = { readonly [Key in Name]?: boolean };

/** The key is named by its place on the keyboard: "KeyF", "ArrowLeft". */
type Keys<Modifier extends string> = Modifiers<Modifier> & { readonly code: string };

export type MouseButton = "MouseBack" | "MouseForward";

export type BindingDescription =
  | {
      readonly darwin: Keys<"command" | "option" | "control" | "shift">;
      readonly linuxOrWindows: Keys<"ctrl" | "alt" | "shift">;
    }
  | { readonly mouse: MouseButton };

/** Tells whether what the user has pressed is the binding. */
export type Binding = (event: KeyboardEvent | MouseEvent) => boolean;

/** Makes the binding of the operating system that the window runs on. */
export const getBindingInjectionToken =
  getServiceInjectionToken<(description: BindingDescription) => Binding>("get-binding");

export type KeyboardMouseShortcut = {
  readonly binding: Binding;
  /** Given the data of the scope that the user is in. */
  readonly invoke: (scopeData: unknown) => unknown;
  /** The id of a scope: acts only while the focus is inside. */
  readonly scope?: string;
};

/**
 * Of shortcuts with the same binding, those of the innermost scope around the focus act. What a part of the
 * page takes for itself, as an editor or a terminal does by `preventDefault`, reaches no shortcut:
 *
 *     export const closeTabShortcutInjectable = getInjectable({
 *       id: "close-tab-shortcut",
 *       injectionToken: keyboardMouseShortcutInjectionToken,
 *       instantiate: (di) => ({
 *         binding: di.inject(getBindingInjectionToken)({
 *           darwin: { command: true, code: "KeyW" },
 *           linuxOrWindows: { ctrl: true, code: "KeyW" },
 *         }),
 *         invoke: () => di.inject(closeSelectedTabInjectionToken)(),
 *       }),
 *     });
 */
export const keyboardMouseShortcutInjectionToken = getInjectionToken2<() => KeyboardMouseShortcut>({
  id: "keyboard-mouse-shortcut",
  cardinality: "zero-or-many",
})();
