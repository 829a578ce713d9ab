import type { ShellFamily } from "#core/utilities/shells/shells.ts";
import { getInjectableBunch } from "./bunch.ts";
import type { Di2 } from "./di.ts";
import { type ForOperatingSystems, forOperatingSystems } from "./for-operating-systems.ts";
import { getInjectable2 } from "./injectable.ts";
import type { AnyToken, Token } from "./injection-token.ts";

/** A value that one family of shells uses. */
export type ForShell<Value> = { readonly shellFamily: ShellFamily; readonly value: Value };

type InstantiateForShells<Value, Consumptions extends readonly AnyToken[]> = Readonly<
  Record<ShellFamily, (di: Di2<Consumptions[number]>) => Value>
>;

type Options<Value, Consumptions extends readonly AnyToken[]> = {
  readonly id: string;
  readonly injectionToken: Token<() => ForShell<Value>, (specifier: never) => unknown>;
  readonly consumptions?: Consumptions;
};

/**
 * Contributes a value for each family of shells. `resolveForShell` picks among them:
 *
 *     export const listFilesCommand = getInjectableForShells({
 *       id: "list-files-command",
 *       injectionToken: listFilesCommandInjectionToken,
 *       instantiate: { posix: () => "ls", fish: () => "ls", cmd: () => "dir", powershell: () => "dir" },
 *     });
 */
export const getInjectableForShells = <
  Value,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  instantiate,
  ...options
}: Options<Value, Consumptions> & {
  readonly instantiate: InstantiateForShells<Value, Consumptions>;
  readonly tags?: readonly unknown[];
}) => {
  const getFor = (shellFamily: ShellFamily) =>
    getInjectable2<() => ForShell<Value>, () => ForShell<Value>, Consumptions>({
      ...options,
      id: `${id}-for-${shellFamily}`,
      instantiate: (di) => {
        const value = instantiate[shellFamily](di);

        return () => ({ shellFamily, value });
      },
    });

  return getInjectableBunch({
    posix: getFor("posix"),
    fish: getFor("fish"),
    cmd: getFor("cmd"),
    powershell: getFor("powershell"),
  });
};

/** The value for a family of shells. What nobody gave for it is that of POSIX shells. */
export const resolveForShell = <Value>(
  entries: readonly ForShell<Value>[],
  shellFamily: ShellFamily,
): Value => {
  const entry =
    entries.find((each) => each.shellFamily === shellFamily) ??
    entries.find((each) => each.shellFamily === "posix");

  if (!entry) {
    throw new Error("getInjectableForShells: no posix fallback strategy was registered");
  }

  return entry.value;
};

/** `getInjectableForShells` for each operating system. Tests take what is for macOS, unless told otherwise. */
export const getInjectableForOperatingSystemsAndShells = <
  Value,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  instantiate: { unitTesting, ...others },
  ...options
}: Options<Value, Consumptions> & {
  readonly instantiate: Omit<
    ForOperatingSystems<InstantiateForShells<Value, Consumptions>>,
    "unitTesting"
  > &
    Partial<ForOperatingSystems<InstantiateForShells<Value, Consumptions>>>;
}) => {
  const instantiate = { ...others, unitTesting: unitTesting ?? others.macos };

  return forOperatingSystems(id, (name, own) =>
    getInjectableForShells<Value, Consumptions>({
      ...options,
      ...own,
      instantiate: instantiate[name],
    }),
  );
};
