/*
 * Provides unenv's implementations of some Node modules under their bare names, for whatever
 * injects the token for them.
 */
import buffer from "unenv/node/buffer";
import events from "unenv/node/events";
import path from "unenv/node/path";
import util from "unenv/node/util";
import { provide } from "#core/container/injectable.ts";
import { modulesOfNodeForPackagesInjectionToken } from "../contracts.ts";

export const modulesOfNodeForPackagesInjectable = provide(
  modulesOfNodeForPackagesInjectionToken,
  () => ({ buffer, events, path, util }),
);
