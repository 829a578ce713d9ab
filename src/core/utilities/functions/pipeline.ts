/** A step that gives this ends its `pipeline` or `flow`, whose result it becomes. */
export const pipelineBreak = Symbol("pipeline-break");

type Step<Previous, Next, Break> = (value: Exclude<Awaited<Previous>, Break>) => Next;

/** What stands once a step has given `Next` for `Previous`: a promise from the first promise on. */
type After<Previous, Next, Break> = unknown extends Previous
  ? Next
  : Previous extends PromiseLike<infer Value>
    ? Promise<Awaited<Next> | Extract<Awaited<Value>, Break>>
    : Previous extends Break
      ? Previous
      : Next;

type Outcome<Values extends readonly unknown[], Break> = Values extends readonly [
  infer Previous,
  infer Next,
  ...infer Later,
]
  ? Outcome<[After<Previous, Next, Break>, ...Later], Break>
  : Values[0];

// One form for each number of steps: only so does a step know its value's type without being told.
type Pipeline<X> = {
  <A>(value: A): A;
  <A, B>(value: A, ab: Step<A, B, X>): Outcome<[A, B], X>;
  <A, B, C>(value: A, ab: Step<A, B, X>, bc: Step<B, C, X>): Outcome<[A, B, C], X>;
  <A, B, C, D>(
    value: A,
    ab: Step<A, B, X>,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
  ): Outcome<[A, B, C, D], X>;
  <A, B, C, D, E>(
    value: A,
    ab: Step<A, B, X>,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
  ): Outcome<[A, B, C, D, E], X>;
  <A, B, C, D, E, F>(
    value: A,
    ab: Step<A, B, X>,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
    ef: Step<E, F, X>,
  ): Outcome<[A, B, C, D, E, F], X>;
  <A, B, C, D, E, F, G>(
    value: A,
    ab: Step<A, B, X>,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
    ef: Step<E, F, X>,
    fg: Step<F, G, X>,
  ): Outcome<[A, B, C, D, E, F, G], X>;
  <A, B, C, D, E, F, G, H>(
    value: A,
    ab: Step<A, B, X>,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
    ef: Step<E, F, X>,
    fg: Step<F, G, X>,
    gh: Step<G, H, X>,
  ): Outcome<[A, B, C, D, E, F, G, H], X>;
};

type Flow<X> = {
  <A, B>(ab: (value: A) => B): (value: A) => B;
  <A, B, C>(ab: (value: A) => B, bc: Step<B, C, X>): (value: A) => Outcome<[B, C], X>;
  <A, B, C, D>(
    ab: (value: A) => B,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
  ): (value: A) => Outcome<[B, C, D], X>;
  <A, B, C, D, E>(
    ab: (value: A) => B,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
  ): (value: A) => Outcome<[B, C, D, E], X>;
  <A, B, C, D, E, F>(
    ab: (value: A) => B,
    bc: Step<B, C, X>,
    cd: Step<C, D, X>,
    de: Step<D, E, X>,
    ef: Step<E, F, X>,
  ): (value: A) => Outcome<[B, C, D, E, F], X>;
};

type AnyStep = (value: unknown) => unknown;

const isThenable = (value: unknown): value is PromiseLike<unknown> =>
  typeof (value as Partial<PromiseLike<unknown>> | null | undefined)?.then === "function";

const runSteps = (breakValue: unknown, steps: readonly AnyStep[], start: unknown) => {
  const runStep = (value: unknown, step: AnyStep): unknown => {
    if (isThenable(value)) {
      return Promise.resolve(value).then((awaited) => runStep(awaited, step));
    }

    return value === breakValue ? value : step(value);
  };

  return steps.reduce(runStep, start);
};

/**
 * Passes a value through the steps, waiting for promises between them:
 *
 *     const names = await pipeline(fetchPods(), map((pod) => pod.name), sort);
 */
export const pipeline = ((value: unknown, ...steps: readonly AnyStep[]) =>
  runSteps(pipelineBreak, steps, value)) as Pipeline<typeof pipelineBreak>;

/** A `pipeline` that ends at the first step that gives `undefined`. */
export const safePipeline = ((value: unknown, ...steps: readonly AnyStep[]) =>
  runSteps(undefined, steps, value)) as Pipeline<undefined>;

/** The function that passes its value through the steps, as `pipeline` does. */
export const flow = ((...steps: readonly AnyStep[]) =>
  (value: unknown) =>
    runSteps(pipelineBreak, steps, value)) as Flow<typeof pipelineBreak>;
