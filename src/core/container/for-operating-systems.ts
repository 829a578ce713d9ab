import type { Factory } from "./alias.ts";
import { getBlock } from "./blocking.ts";
import { getInjectableBunch } from "./bunch.ts";
import type { Di2 } from "./di.ts";
import { getInjectable2 } from "./injectable.ts";
import type { AnyToken } from "./injection-token.ts";

export type OperatingSystem = "darwin" | "win32" | "linux";

const tagByPlatform = {
  darwin: "macos-only",
  win32: "windows-only",
  linux: "linux-only",
  "unit-testing": "unit-testing-only",
} as const;

type Platform = keyof typeof tagByPlatform;

/** A value for each operating system. Containers of tests take what is for unit testing. */
export type ForOperatingSystems<Each> = {
  readonly macos: Each;
  readonly windows: Each;
  readonly linux: Each;
  readonly unitTesting: Each;
};

/** Makes one injectable or bunch for each operating system, which exists only there. */
export const forOperatingSystems = <Made>(
  id: string,
  make: (name: keyof ForOperatingSystems<Made>, options: { id: string; tags: [string] }) => Made,
) =>
  getInjectableBunch<ForOperatingSystems<Made>>({
    macos: make("macos", { id: `${id}-for-macos`, tags: [tagByPlatform.darwin] }),
    windows: make("windows", { id: `${id}-for-windows`, tags: [tagByPlatform.win32] }),
    linux: make("linux", { id: `${id}-for-linux`, tags: [tagByPlatform.linux] }),
    unitTesting: make("unitTesting", {
      id: `${id}-for-unit-testing`,
      tags: [tagByPlatform["unit-testing"]],
    }),
  });

type OptionsOf<
  InstanceFactory extends TokenFactory,
  TokenFactory extends Factory,
  Consumptions extends readonly AnyToken[],
> = Parameters<typeof getInjectable2<InstanceFactory, TokenFactory, Consumptions>>[0];

/**
 * An injectable that comes about in another way on each operating system:
 *
 *     export const openTerminal = getInjectableForOperatingSystems({
 *       id: "open-terminal",
 *       injectionToken: openTerminalInjectionToken,
 *       instantiate: {
 *         macos: () => () => () => run("open", ["-a", "Terminal"]),
 *         windows: …, linux: …, unitTesting: …,
 *       },
 *     });
 */
export const getInjectableForOperatingSystems = <
  InstanceFactory extends TokenFactory,
  TokenFactory extends Factory = InstanceFactory,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  tags = [],
  instantiate,
  ...options
}: Omit<OptionsOf<InstanceFactory, TokenFactory, Consumptions>, "instantiate"> & {
  readonly instantiate: ForOperatingSystems<(di: Di2<Consumptions[number]>) => InstanceFactory>;
}) =>
  forOperatingSystems(id, (name, own) =>
    getInjectable2<InstanceFactory, TokenFactory, Consumptions>({
      ...options,
      id: own.id,
      tags: [...own.tags, ...tags],
      instantiate: instantiate[name],
    }),
  );

const blocks = Object.entries(tagByPlatform).map(([platform, tag]) => ({
  platform,
  block: getBlock(tag),
}));

/** From then on what is for another operating system never enters the container. */
export const blockInjectablesOfOtherOperatingSystems = (
  di: Pick<Di2, "register">,
  platform: Platform,
): void =>
  di.register(...blocks.filter((other) => other.platform !== platform).map(({ block }) => block));
