/*
 * Builds React components that are injectables at the same time. Both public functions wrap the
 * given component with its placeholder inside an injectable, and then merge that injectable into
 * an outer component. Rendering the outer one asks the container for the inner one and passes the
 * props on.
 */
import type { ComponentType } from "react";
import type { Injectable, Injectable2 } from "../alias.ts";
import { getInjectable, getInjectable2, type TokenOrForScope } from "../injectable.ts";
import type { InjectionToken } from "../injection-token.ts";
import { useInject } from "./use-inject.ts";
import { withPlaceholder } from "./with-placeholder.tsx";

type GetComponent<Props> = () => ComponentType<Props>;

type InjectableComponentOptions<Props> = {
  readonly id: string;
  readonly Component: ComponentType<Props>;
  /** Shows while something in the component suspends. */
  readonly PlaceholderComponent?: ComponentType<Props>;
  readonly causesSideEffects?: boolean;
  readonly tags?: readonly unknown[];
  readonly injectionToken?: TokenOrForScope<
    InjectionToken<ComponentType<Props>, void, (specifier: never) => unknown>
  >;
};

/**
 * A component that is registered like any injectable. It renders what the container gives for it, so a
 * container can put another in its place.
 */
export const getInjectableComponent = <Props extends object>({
  Component,
  PlaceholderComponent,
  ...options
}: InjectableComponentOptions<Props>): ComponentType<Props> & Injectable<GetComponent<Props>> =>
  createInjectableComponent(
    getInjectable({
      ...options,
      instantiate: () => withPlaceholder(Component, PlaceholderComponent),
    }),
  );

export const getInjectableComponent2 = <Props extends object>({
  Component,
  PlaceholderComponent,
  ...options
}: InjectableComponentOptions<Props>): ComponentType<Props> & Injectable2<GetComponent<Props>> =>
  createInjectableComponent(
    getInjectable2({
      ...options,
      // The second form has one more function: the outer one receives the container, the inner one
      // the instantiation parameters, of which there are none here.
      instantiate: () => () => withPlaceholder(Component, PlaceholderComponent),
    }),
  );

const createInjectableComponent = <Props extends object, SomeInjectable extends Injectable>(
  injectable: SomeInjectable & Injectable<GetComponent<Props>>,
): ComponentType<Props> & SomeInjectable => {
  const InjectableComponent = (props: Props) => {
    // What is injected is the merged object, since that is what gets registered. The constant is
    // assigned further down, which works because this line runs only on rendering.
    const Component = useInject(component);

    return <Component {...props} />;
  };

  // `Object.assign` copies the injectable's fields onto the function itself, so `component` and
  // `InjectableComponent` are one object that can be both rendered and registered.
  const component: ComponentType<Props> & SomeInjectable & Injectable<GetComponent<Props>> =
    Object.assign(InjectableComponent, injectable, {
      displayName: `InjectableComponent(${injectable.id})`,
    });

  return component;
};
