/*
 * Runs the validators of an input and turns their outcomes into state for rendering and into the
 * custom validity of the DOM field. Validators implied by the props run first, then the caller's
 * own. Synchronous outcomes are shown at once, while promises first lead to a validating state and
 * then to a result. Checks are numbered, so that a slow older one can't overwrite a newer one.
 */
import { isEqual } from "es-toolkit";
import { type RefObject, useEffect, useRef, useState } from "react";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { debouncePromiseFor } from "#core/utilities/promises/debounce.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import type { InputProps, InputValidator } from "./input-props.ts";
import { conditionalValidators } from "./validators.ts";

type State = {
  readonly valid: boolean;
  readonly validating: boolean;
  readonly errors: readonly string[];
};

const setTimer = (callback: () => void, milliseconds: number) => {
  const timer = setTimeout(callback, milliseconds);

  return () => clearTimeout(timer);
};

const debouncePromise = debouncePromiseFor(setTimer);

/**
 * Each call makes a new debounced function, so a validator has to be prepared once and then
 * reused. Prepared on each render, calls would no longer be held back together.
 */
const prepare = (validator: InputValidator): InputValidator =>
  validator.debounce === undefined
    ? validator
    : { ...validator, validate: debouncePromise(validator.validate, validator.debounce) };

/** Checks the text of an input, and keeps only what the newest check has found. */
export const useValidation = (
  props: InputProps,
  getValue: () => string,
  field: RefObject<HTMLInputElement | null>,
) => {
  const [state, setState] = useState<State>({ valid: true, validating: false, errors: [] });
  const latest = useRef({ props, getValue });
  // Lets a validate function from an earlier render still read the newest props and text.
  latest.current = { props, getValue };
  const newestCheck = useRef(0);
  const own = useRef<{ given: readonly InputValidator[]; prepared: readonly InputValidator[] }>({
    given: [],
    prepared: [],
  });
  const given = [props.validators ?? []].flat();

  // A list that is written where the input is rendered is another one each time.
  if (!isSameList(own.current.given, given)) {
    // Replaced only when an item differs, because the effect below runs a check whenever prepared
    // changes.
    own.current = { given, prepared: given.map(prepare) };
  }

  const { prepared } = own.current;

  const show = (next: State) => {
    setState((current) => (isEqual(current, next) ? current : next));
    // An empty string clears the custom validity, so a field without errors becomes valid again
    // for the browser.
    field.current?.setCustomValidity(next.errors[0] ?? "");

    return next.valid;
  };

  const validate = (): boolean | Promise<boolean> => {
    const check = ++newestCheck.current;
    const { props: current, getValue: getCurrentValue } = latest.current;
    const value = getCurrentValue();
    const validators = [
      ...conditionalValidators.filter(({ condition }) => condition(current)),
      ...own.current.prepared,
    ];
    const errors: string[] = [];
    const pending: Promise<string | undefined>[] = [];

    for (const validator of validators) {
      const outcome = validator.validate(value, current);
      const getMessage = (rejection?: unknown) => getText(validator, value, current, rejection);

      if (isPromiseLike(outcome)) {
        pending.push(
          Promise.resolve(outcome).then(
            (isValid) => (isValid === false ? getMessage() : undefined),
            getMessage,
          ),
        );
      } else if (!outcome) {
        errors.push(getMessage());
        // The first synchronous failure ends the loop: an empty required field never reaches the
        // caller's validators. Promises begun before it are still awaited, and their messages
        // follow its own.
        break;
      }
    }

    if (pending.length === 0) {
      return show({ valid: errors.length === 0, validating: false, errors });
    }

    // Counts as not valid until all promises have settled.
    show({ valid: false, validating: true, errors });

    return Promise.all(pending).then((messages) => {
      const all = [...errors, ...messages.filter((message) => message !== undefined)];

      // An outdated check resolves to false and leaves the state alone, even if its text was fine.
      return (
        check === newestCheck.current &&
        show({ valid: all.length === 0, validating: false, errors: all })
      );
    });
  };

  useEffect(() => {
    void validate();
  }, [prepared]);

  return { ...state, validate };
};

/**
 * Compares items by identity, so a validator object written inline counts as new on each render.
 */
const isSameList = (one: readonly unknown[], other: readonly unknown[]) =>
  one.length === other.length && one.every((item, position) => item === other[position]);

const getText = (
  { message }: InputValidator,
  value: string,
  props: InputProps,
  rejection: unknown,
) =>
  (typeof message === "function" ? message(value, props) : message) ??
  formatUnknownError(rejection);
