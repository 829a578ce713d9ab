import type { Runnable } from "#core/application/contracts.ts";
import type { Alias } from "#core/container/alias.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";

/** A moment: everything registered on it runs together. */
export type RunnableToken<Parameter = void> = Alias<() => Runnable<Parameter>>;

/** The token of any moment. */
export type AnyRunnableToken = RunnableToken<never>;

/**
 * Gives the function that runs all runnables of a token, each after its predecessors. A runnable runs
 * once for each parameter; who runs it again gets the outcome of the first time:
 *
 *     await di.inject(runManyInjectionToken)(onLoadOfApplicationInjectionToken)();
 */
export const runManyInjectionToken = getInjectionToken<
  <Parameter = void>(token: RunnableToken<Parameter>) => (parameter: Parameter) => Promise<void>
>({ id: "run-many-injection-token" });

/** The same for runnables that must be done before anything asynchronous happens. They run at every call. */
export const runManySyncInjectionToken = getInjectionToken<
  <Parameter = void>(token: RunnableToken<Parameter>) => (parameter: Parameter) => void
>({ id: "run-many-sync-injection-token" });

/** Runs every runnable of a token as soon as it is registered, without order. */
export const getRunnableImmediateListenerInjectionToken = getInjectionToken<
  <Parameter = void>(
    token: RunnableToken<Parameter>,
  ) => { readonly start: (parameter: Parameter) => void; readonly stop: () => void }
>({ id: "get-runnable-immediate-listener" });

type Run = (parameter: unknown) => unknown;

/** Gives a function that does something around the given one. */
export type RunDecorator = (run: Run) => Run;

/** Decorates the whole run of a token. */
export const runManyDecoratorInjectionToken = getInjectionToken<RunDecorator, AnyRunnableToken>({
  id: "run-many-decorator",
});

/** Decorates the run of each runnable. */
export const runnableDecoratorInjectionToken = getInjectionToken<
  RunDecorator,
  { readonly runnableId: string; readonly token: AnyRunnableToken }
>({ id: "runnable-decorator" });
