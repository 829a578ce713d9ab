import type { ZodType } from "zod";
import type { Following } from "#core/utilities/promises/promises.ts";
import { pipechain } from "#core/utilities/results/pipechain.ts";
import { type ErrorOf, type Result, result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import type { MaybePromise } from "./types.ts";

/** What a validator gives: the function that checks the value, or the error why there is none. */
type Validation<Value> = MaybePromise<Result<(value: Value) => unknown>>;

export const noopValidator = () => result.ok(() => {});

export const getNoopTransfomer =
  () =>
  <Value>(value: Value): Value =>
    value;

/** Lets a value through once the validator's check has seen it. */
export const withValidation =
  <Value, Outcome extends Validation<Value>>(validator: (value: Value) => Outcome) =>
  <Given extends Value>(value: Given) =>
    pipechain<Validation<Value>>(validator(value))
      .apply(
        result.map((check) => {
          check(value);

          return value;
        }),
      )
      .toInner() as Following<Outcome, Result<Given, ErrorOf<Awaited<Outcome>>>>;

/** As `withValidation`, with the value transformed once it is let through. */
export const withValidationAndTransformation =
  <Value, Outcome extends Validation<Value>, Transformed>(
    validator: (value: Value) => Outcome,
    transformer: (value: Value) => Transformed,
  ) =>
  (value: Value) =>
    pipechain<MaybePromise<Result<Value>>>(withValidation(validator)(value))
      .apply((validated) =>
        validated.isOk
          ? pipechain(transformer(validated.value)).apply(result.ok).toInner()
          : validated,
      )
      .toInner() as Following<
      Outcome | Transformed,
      Result<Awaited<Transformed>, ErrorOf<Awaited<Outcome>>>
    >;

/**
 * Reads values from outside by a schema, into a Result that never throws:
 *
 *     const toSettings = toValidatingTransformer(z.object({ theme: z.string() }));
 */
export const toValidatingTransformer = <Value>(schema: ZodType<Value>) =>
  withTryForResult((value: unknown): unknown => schema.parse(value)) as (
    value: unknown,
  ) => Result<Value>;
