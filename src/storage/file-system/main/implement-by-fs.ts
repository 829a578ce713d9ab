import type { Injectable } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import type { ValueOf } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import { type FileSystem, fsInjectable } from "./contracts.ts";

// biome-ignore lint/suspicious/noConfusingVoidType: it stands for what a function returns
type Value<Outcome> = Outcome extends undefined ? void : Outcome;

/** The function with the bare value in place of the Result. */
type Throwing<Shared extends AnyFunction> = (
  ...args: Parameters<Shared>
) => ReturnType<Shared> extends Promise<infer Outcome>
  ? Promise<Value<ValueOf<Outcome>>>
  : Value<ValueOf<ReturnType<Shared>>>;

/**
 * Implements a shared function by what the operating system offers. What that throws becomes the error of
 * the Result:
 *
 *     implementByFs(readLinkInjectable, (fs) => (path) => promisify(fs.readlink)(path))
 */
export const implementByFs = <Shared extends AnyFunction>(
  injectable: Injectable<() => Shared>,
  getOperation: (fs: FileSystem, di: Di) => Throwing<Shared>,
) =>
  implement(
    injectable,
    (di) => withTryForResult(getOperation(di.inject(fsInjectable), di)) as AnyFunction as Shared,
  );
