import type { InjectableBunch } from "#core/container/bunch.ts";

/** Made by the build: registers each folder beside this file as the host package that it is named after. */
declare const registrations: Readonly<Record<string, InjectableBunch>>;
export default registrations;
