import { type ReactNode, useCallback } from "react";

export type ShortcutScope = { readonly id: string; readonly data: unknown };

const scopes = new WeakMap<Element, ShortcutScope>();

/** Marks a part of the page. The shortcuts of this scope act while the focus is inside. */
export const KeyboardMouseShortcutScope = ({
  id,
  data,
  children,
}: {
  readonly id: string;
  /** Given to the shortcuts. */
  readonly data?: unknown;
  readonly children?: ReactNode;
}) => {
  const mark = useCallback(
    (element: HTMLDivElement | null) => {
      if (element) {
        scopes.set(element, { id, data });
      }
    },
    [id, data],
  );

  return (
    <div ref={mark} data-shortcut-scope={id} style={{ display: "contents" }}>
      {children}
    </div>
  );
};

/** The scopes around an element, the innermost first. */
export const getScopesAround = (element: Element | null): readonly ShortcutScope[] => {
  const around: ShortcutScope[] = [];

  for (let ancestor = element; ancestor; ancestor = ancestor.parentElement) {
    const scope = scopes.get(ancestor);

    if (scope) {
      around.push(scope);
    }
  }

  return around;
};
