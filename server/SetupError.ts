/** Whoever starts the server has to mend something: the text says in one line what is wrong and what to do. */
export class SetupError extends Error {}
