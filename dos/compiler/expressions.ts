/*
 * Turns expression trees into assembler instructions that leave a 32-bit result in eax. Constants
 * are folded and variables loaded directly; for the rest, evaluate and its helpers call one
 * another down the tree, with the left operand in eax, the right one in ecx, and the stack keeping
 * what a nested part might overwrite. Conditions take a second path through branch, which jumps
 * instead of making a value. Whatever has no translation goes to scope.refuse, which stops the
 * build.
 */
import type { ESTree } from 'vite';
import type { Assembler, Label } from './assembler.ts';
import { type DataSegment, STRING_LENGTH_OFFSET } from './data-segment.ts';
import { emitInterrupt, emitInterruptHook } from './interrupts.ts';
import type { Scope, Variable, Width } from './names.ts';
import { ARITHMETIC, COMPARISONS } from './operators.ts';

type Node = ESTree.Node;

/**
 * Bytes and words are widened with zeros, so 255 in a Uint8Array reads as 255 and not as -1.
 */
const LOAD = { 1: 'movzx eax,byte [bx+#]', 2: 'movzx eax,word [bx+#]', 4: 'mov eax,[bx+#]' } as const;
const STORE = { 1: 'mov [bx+#],al', 2: 'mov [bx+#],ax', 4: 'mov [bx+#],eax' } as const;

export interface ExpressionCompiler {
  /** Leaves the value in eax. */
  evaluate(node: Node): void;
  /** An expression that stands as a statement. */
  perform(node: Node): void;
  /** Jumps when the truth of the expression is `when`. */
  branch(node: Node, when: boolean, to: Label): void;
  choose(test: Node, yes: () => void, no?: () => void): void;
  /** From eax. */
  store(variable: Variable): void;
}

export function createExpressionCompiler(
  assembler: Assembler,
  data: DataSegment,
  scope: Scope,
): ExpressionCompiler {
  const { emit, emitAll, jump, place } = assembler;
  const meaningOf = (node: Node) =>
    node.type === 'Identifier' ? scope.find(node) : scope.refuse(node, 'a name is needed here');

  function variableOf(node: Node): Variable {
    const meaning = meaningOf(node);
    return meaning.kind === 'variable' ? meaning : scope.refuse(node, 'not a variable');
  }

  const store = ({ global, at }: Variable) => emit(global ? 'mov [#],eax' : 'mov [bp+#],eax', at);

  /** Constants and variables go straight to a register. Answers whether the node was one. */
  function loadDirectly(node: Node, register: 'eax' | 'ecx'): boolean {
    // Folding comes first: 2 + 3 is a single mov of 5, and the name of a top-level array loads its
    // address.
    const value = data.constant(node, scope);
    if (value !== undefined) emit(`mov ${register},#`, value);
    else if (node.type === 'Identifier') {
      const { global, at } = variableOf(node);
      emit(global ? `mov ${register},[#]` : `mov ${register},[bp+#]`, at);
    } else return false;
    return true;
  }

  /** Leaves the value in ecx and keeps eax. */
  function evaluateRight(node: Node): void {
    if (loadDirectly(node, 'ecx')) return;
    // A nested expression needs eax and may use ecx too, so the left value waits on the stack
    // until the right one is done.
    emit('push eax');
    evaluate(node);
    emitAll('mov ecx,eax', 'pop eax');
  }

  function evaluateBoth(left: Node, right: Node): void {
    evaluate(left);
    evaluateRight(right);
  }

  const calculate = (node: Node, operator: string) =>
    emitAll(
      ...(ARITHMETIC[operator]?.code ?? scope.refuse(node, `the operator ${operator} is not supported`)),
    );

  /** Afterwards the element lies at bx plus `at`. */
  function pointAt({ object, property }: ESTree.MemberExpression): { width: Width; at: number } {
    const array = meaningOf(object);
    if (!('width' in array) || !array.width) return scope.refuse(object, 'not a typed array');
    evaluate(property);
    emit('mov bx,ax');
    // For an Int32Array at 100, index 3 gives bx = 3 << 2 = 12; with the displacement of 100 the
    // element is at 112.
    if (array.width > 1) emit('shl bx,#', Math.log2(array.width));
    // The address of a top-level array is already known and becomes the displacement of the load
    // or store. A parameter holds its address in memory, so that is added at run time.
    if (array.kind === 'array') return array;
    emit(array.global ? 'add bx,[#]' : 'add bx,[bp+#]', array.at);
    return { width: array.width, at: 0 };
  }

  function read(node: ESTree.MemberExpression): void {
    if (node.computed) {
      const { width, at } = pointAt(node);
      emit(LOAD[width], at);
      return;
    }
    // The length of a top-level array doesn't get this far, since loadDirectly has folded it. An
    // array that came as a parameter is refused, because only its address was passed.
    if (
      node.property.name !== 'length' ||
      (node.object.type === 'Identifier' && 'width' in meaningOf(node.object))
    )
      scope.refuse(node, 'only strings and top-level arrays have a member, their length');
    evaluate(node.object);
    emit('mov bx,ax');
    emit(LOAD[2], STRING_LENGTH_OFFSET);
  }

  /** `update` finds the old value in eax if it asked for it, and leaves the new one there. */
  function assign(target: Node, needsOld: boolean, update: () => void): void {
    if (target.type !== 'MemberExpression' || !target.computed) {
      if (needsOld) evaluate(target);
      update();
      store(variableOf(target));
      return;
    }
    const { width, at } = pointAt(target);
    // The update may index another array or call a function, which can overwrite bx. Keeping the
    // address also means that the index is evaluated once, even for += and ++.
    emit('push bx');
    if (needsOld) emit(LOAD[width], at);
    update();
    emit('pop bx');
    emit(STORE[width], at);
  }

  function branch(node: Node, when: boolean, to: Label): void {
    const comparison = node.type === 'BinaryExpression' && COMPARISONS[node.operator];
    if (comparison) {
      evaluateBoth(node.left, node.right);
      emit('cmp eax,ecx');
      jump(when ? comparison.holds : comparison.fails, to);
    } else if (node.type === 'UnaryExpression' && node.operator === '!') {
      branch(node.argument, !when, to);
    } else if (node.type === 'LogicalExpression' && node.operator !== '??') {
      // A true left side decides ||, a false one decides &&. For a && b with when = false, a false
      // left side jumps to the target; with when = true it jumps behind the right side, as the
      // whole can't be true any more.
      const [decides, behind] = [node.operator === '||', {}];
      branch(node.left, decides, decides === when ? to : behind);
      branch(node.right, when, to);
      place(behind);
    } else branchOnValue(node, when, to);
  }

  function choose(test: Node, yes: () => void, no?: () => void): void {
    const [otherwise, end] = [{}, {}];
    branch(test, false, otherwise);
    yes();
    if (no) jump('jmp', end);
    place(otherwise);
    no?.();
    place(end);
  }

  // Comparisons and ! become exactly 1 or 0, so they can be stored and calculated with.
  const evaluateTruth = (node: Node) =>
    choose(
      node,
      () => emit('mov eax,#', 1),
      () => emit('xor eax,eax'),
    );

  /** The little of JavaScript's library that there is. */
  function callMethod(callee: ESTree.StaticMemberExpression, args: Node[]): void {
    const { object, property } = callee;
    const name =
      object.type === 'Identifier' && object.name === 'Math' ? `Math.${property.name}` : property.name;
    const [first, second] = args;
    if (name === 'charCodeAt' && args.length === 1) {
      evaluateBoth(object, first);
      emitAll('add eax,ecx', 'mov bx,ax', LOAD[1]);
    } else if (name === 'Math.trunc' && first?.type === 'BinaryExpression' && first.operator === '/') {
      // Division is accepted only directly inside Math.trunc, because idiv rounds toward zero: -37
      // / 5 gives -7. The cdq extends the sign into edx, the upper half of the dividend.
      evaluateBoth(first.left, first.right);
      emitAll('cdq', 'idiv ecx');
    } else if ((name === 'Math.min' || name === 'Math.max') && args.length === 2) {
      const keep = {};
      evaluateBoth(first, second);
      emit('cmp eax,ecx');
      jump(name === 'Math.min' ? 'jle' : 'jge', keep);
      emit('mov eax,ecx');
      place(keep);
    } else scope.refuse(callee, `this call of ${name} is not supported`);
  }

  function functionOf(node: Node, arity: number): Label {
    const meaning = meaningOf(node);
    if (meaning.kind !== 'function') return scope.refuse(node, 'not a function');
    // The count must match exactly: a function drops four bytes for each of its own parameters, so
    // a difference would leave the stack pointer wrong after the return.
    return meaning.arity === arity
      ? meaning.label
      : scope.refuse(node, `${meaning.arity} arguments are needed`);
  }

  function call({ callee, arguments: args }: ESTree.CallExpression): void {
    if (callee.type === 'MemberExpression' && !callee.computed && callee.property.type === 'Identifier') {
      callMethod({ ...callee, property: callee.property }, args);
      return;
    }
    const meaning = meaningOf(callee);
    if (meaning.kind === 'intrinsic') {
      // The vector and the address of the registers become part of the instructions, so both must
      // be constants. A handler has no parameters, as its stub pushes nothing.
      const vector = data.demandConstant(args[0], scope);
      if (meaning.name === 'interrupt') emitInterrupt(assembler, vector, data.demandConstant(args[1], scope));
      else emitInterruptHook(assembler, vector, functionOf(args[1], 0));
      return;
    }
    // Pushing from left to right puts the last argument nearest to the return address, where
    // argumentOffset expects it. Nothing is popped after the call, because the callee's ret does
    // that.
    for (const argument of args) {
      evaluate(argument);
      emit('push eax');
    }
    jump('call', functionOf(callee, args.length));
  }

  function evaluate(node: Node): void {
    if (loadDirectly(node, 'eax')) return;
    switch (node.type) {
      case 'CallExpression':
        call(node);
        break;
      case 'MemberExpression':
        read(node);
        break;
      case 'ConditionalExpression':
        choose(
          node.test,
          () => evaluate(node.consequent),
          () => evaluate(node.alternate),
        );
        break;
      case 'LogicalExpression': {
        if (node.operator === '??') scope.refuse(node, 'the operator ?? is not supported');
        const end = {};
        // The operand itself is the result here: 0 || 5 gives 5, while -37 || 5 skips the right
        // side with -37 still in eax.
        branchOnValue(node.left, node.operator === '||', end);
        evaluate(node.right);
        place(end);
        break;
      }
      case 'UnaryExpression':
        if (node.operator === '!') evaluateTruth(node);
        else if (node.operator === '-' || node.operator === '~') {
          evaluate(node.argument);
          emit(node.operator === '-' ? 'neg eax' : 'not eax');
        } else scope.refuse(node, `the operator ${node.operator} is not supported`);
        break;
      case 'BinaryExpression':
        if (COMPARISONS[node.operator]) evaluateTruth(node);
        else {
          evaluateBoth(node.left, node.right);
          calculate(node, node.operator);
        }
        break;
      default:
        scope.refuse(node, `${node.type} is not supported here`);
    }
  }

  /** Like `branch`, but the value is still in eax after the jump. */
  function branchOnValue(node: Node, when: boolean, to: Label): void {
    evaluate(node);
    // Sets the flags without changing eax, which the LogicalExpression case of evaluate relies on.
    emit('test eax,eax');
    jump(when ? 'jne' : 'je', to);
  }

  /** Assignments have no value here: they stand alone, as statements. */
  function perform(node: Node): void {
    if (node.type === 'UpdateExpression') {
      assign(node.argument, true, () => {
        emit('mov ecx,#', 1);
        calculate(node, node.operator[0]);
      });
    } else if (node.type !== 'AssignmentExpression') evaluate(node);
    else if (node.operator === '=') assign(node.left, false, () => evaluate(node.right));
    else {
      assign(node.left, true, () => {
        evaluateRight(node.right);
        // Without its last character >>>= is >>>. An operator such as /= is refused, as / has no
        // entry in ARITHMETIC.
        calculate(node, node.operator.slice(0, -1));
      });
    }
  }

  return { evaluate, perform, branch, choose, store };
}
