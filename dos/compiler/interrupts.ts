/** The two functions of `machine.ts` that are compiled in place, because `int` takes only a constant. */
import { type Assembler, type Label, offsetOf } from './assembler.ts';

const REGISTERS = ['ax', 'bx', 'cx', 'dx'] as const;
const SET_VECTOR = 0x2500;

/** Raises an interrupt with the registers at this address, stores them back and leaves the carry in eax. */
export function emitInterrupt({ emit, emitAll }: Assembler, vector: number, registers: number): void {
  emitAll('push bp', 'push ds', 'pop es');
  for (const [index, name] of REGISTERS.entries()) emit(`mov ${name},[#]`, registers + 2 * index);
  emit('int #', vector);
  for (const [index, name] of REGISTERS.entries()) emit(`mov [#],${name}`, registers + 2 * index);
  emitAll('pop bp', 'setc al', 'movzx eax,al');
}

/** Points a vector at a stub that saves everything, finds the program's data and calls the handler. */
export function emitInterruptHook(assembler: Assembler, vector: number, handler: Label): void {
  const { emit, emitAll, jump, place } = assembler;
  const behind = {};
  jump('jmp', behind);
  const stub = place();
  emitAll('pushad', 'push ds', 'push es', 'mov ax,cs');
  emit('add ax,#', assembler.paragraphs);
  emit('mov ds,ax');
  jump('call', handler);
  emitAll('pop es', 'pop ds', 'popad', 'iret');
  place(behind);
  emitAll('push ds', 'push cs', 'pop ds');
  emit('mov dx,#', offsetOf(stub));
  emit('mov ax,#', SET_VECTOR | vector);
  emit('int #', 0x21);
  emit('pop ds');
}
