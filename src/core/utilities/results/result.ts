import { isObject } from "#core/utilities/values/defined.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { orResultLast } from "./result-last.ts";

/** The outcome of an operation that can fail, which gives it in place of throwing. */
export type Result<Value, Failure = unknown> = OkResult<Value> | ErrorResult<Failure>;

export type OkResult<Value> = { readonly isOk: true; readonly value: Value };
export type ErrorResult<Failure> = { readonly isOk: false; readonly error: Failure };

/** The values of the ok ones among `Results`. */
export type ValueOf<Results> = Results extends OkResult<infer Value> ? Value : never;

/** The errors of the failed ones among `Results`. */
export type ErrorOf<Results> = Results extends ErrorResult<infer Failure> ? Failure : never;

/** The outcomes of many operations, each list in their order. */
export type ValuesAndErrors<Value, Failure> = {
  readonly values: readonly Value[];
  readonly errors: readonly Failure[];
};

type AnyResult = Result<unknown>;

const ok = ((value?: unknown) => ({ isOk: true, value })) as {
  (): OkResult<undefined>;
  <Value>(value: Value): OkResult<Value>;
};

const error = <Failure>(failure: Failure): ErrorResult<Failure> => ({
  isOk: false,
  error: failure,
});

const isOk = <Value>(given: Result<Value>): given is OkResult<Value> => given.isOk;

const isError = <Failure>(given: Result<unknown, Failure>): given is ErrorResult<Failure> =>
  !given.isOk;

const toError = <Failure>(given: ErrorResult<Failure>): Failure => given.error;

const isResult = (value: unknown): value is AnyResult => {
  if (!isObject(value) || !("isOk" in value) || typeof value.isOk !== "boolean") {
    return false;
  }

  const otherKeys = Object.keys(value).filter((key) => key !== "isOk");

  return otherKeys.length === 1 && otherKeys[0] === (value.isOk ? "value" : "error");
};

const split = <Value, Failure>(
  results: readonly Result<Value, Failure>[],
): ValuesAndErrors<Value, Failure> => ({
  values: results.filter(isOk).map((each) => each.value),
  errors: results.filter(isError).map((each) => each.error),
});

const map: {
  <Value, Mapped>(
    mapper: (value: Value) => Mapped,
  ): <Failure>(given: Result<Value, Failure>) => Result<Mapped, Failure>;
  <Value, Failure, Mapped>(
    given: Result<Value, Failure>,
    mapper: (value: Value) => Mapped,
  ): Result<Mapped, Failure>;
} = orResultLast((given: AnyResult, mapper: (value: unknown) => unknown) =>
  given.isOk ? ok(mapper(given.value)) : given,
);

const mapOrElse: {
  <Value, Mapped, Fallback>(
    mapper: (value: Value) => Mapped,
    makeFallback: () => Fallback,
  ): (given: Result<Value>) => Mapped | Fallback;
  <Value, Mapped, Fallback>(
    given: Result<Value>,
    mapper: (value: Value) => Mapped,
    makeFallback: () => Fallback,
  ): Mapped | Fallback;
} = orResultLast(
  (given: AnyResult, mapper: (value: unknown) => unknown, makeFallback: () => unknown) =>
    given.isOk ? mapper(given.value) : makeFallback(),
);

const mapOr: {
  <Value, Mapped, Fallback>(
    mapper: (value: Value) => Mapped,
    fallback: Fallback,
  ): (given: Result<Value>) => Mapped | Fallback;
  <Value, Mapped, Fallback>(
    given: Result<Value>,
    mapper: (value: Value) => Mapped,
    fallback: Fallback,
  ): Mapped | Fallback;
} = orResultLast((given: AnyResult, mapper: (value: unknown) => unknown, fallback: unknown) =>
  given.isOk ? mapper(given.value) : fallback,
);

const mapError =
  <Failure, Mapped>(mapper: (error: Failure) => Mapped) =>
  <Value>(given: Result<Value, Failure>): Result<Value, Mapped> =>
    given.isOk ? given : error(mapper(given.error));

const mapAsync =
  <Value, Mapped>(mapper: (value: Value) => MaybePromise<Mapped>) =>
  async <Failure>(given: Result<Value, Failure>): Promise<Result<Mapped, Failure>> =>
    given.isOk ? ok(await mapper(given.value)) : given;

const andThen =
  <Value, Next extends AnyResult>(next: (value: Value) => Next) =>
  <Failure>(given: Result<Value, Failure>): Result<ValueOf<Next>, Failure | ErrorOf<Next>> =>
    given.isOk ? (next(given.value) as Result<ValueOf<Next>, ErrorOf<Next>>) : given;

const andThenAsync =
  <Value, Next extends AnyResult>(next: (value: Value) => MaybePromise<Next>) =>
  async <Failure>(
    given: Result<Value, Failure>,
  ): Promise<Result<ValueOf<Next>, Failure | ErrorOf<Next>>> =>
    given.isOk ? ((await next(given.value)) as Result<ValueOf<Next>, ErrorOf<Next>>) : given;

const orElse =
  <Failure, Next extends AnyResult>(recover: (error: Failure) => Next) =>
  <Value>(given: Result<Value, Failure>): Result<Value | ValueOf<Next>, ErrorOf<Next>> =>
    given.isOk ? given : (recover(given.error) as Result<ValueOf<Next>, ErrorOf<Next>>);

const orElseAsync =
  <Failure, Next extends AnyResult>(recover: (error: Failure) => MaybePromise<Next>) =>
  async <Value>(
    given: Result<Value, Failure>,
  ): Promise<Result<Value | ValueOf<Next>, ErrorOf<Next>>> =>
    given.isOk ? given : ((await recover(given.error)) as Result<ValueOf<Next>, ErrorOf<Next>>);

const onError =
  <Failure>(sideEffect: (error: Failure) => unknown) =>
  (given: Result<unknown, Failure>): void => {
    if (!given.isOk) {
      sideEffect(given.error);
    }
  };

const tapError =
  <Failure>(sideEffect: (error: Failure) => unknown) =>
  <Value>(given: Result<Value, Failure>): Result<Value, Failure> => {
    onError(sideEffect)(given);

    return given;
  };

const onOk =
  <Value>(sideEffect: (value: Value) => unknown) =>
  (given: Result<Value>): void => {
    if (given.isOk) {
      sideEffect(given.value);
    }
  };

const addContextToError = (message: string) =>
  mapError((cause: unknown) => new Error(message, { cause }));

/** Makes, tells apart and transforms Results. Most members take the Result last, for `pipeline`. */
export const result = {
  ok,
  error,
  isOk,
  isError,
  toError,
  isResult,
  split,
  map,
  mapOr,
  mapOrElse,
  mapError,
  mapAsync,
  andThen,
  andThenAsync,
  orElse,
  orElseAsync,
  tapError,
  onError,
  onOk,
  addContextToError,
};
