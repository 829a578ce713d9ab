/** Keeps the browser and the elements around from acting on an event: `onSubmit={prevDefault(save)}` */
export const prevDefault =
  <Handled extends Pick<Event, "preventDefault" | "stopPropagation">, Outcome>(
    handler: (event: Handled) => Outcome,
  ) =>
  (event: Handled): Outcome => {
    event.preventDefault();
    event.stopPropagation();

    return handler(event);
  };
