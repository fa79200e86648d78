// A command that takes a moment to end in order.
process.once('SIGTERM', () => {
  setTimeout(() => {
    console.log('ended');
    process.exit();
  }, 300);
});
setInterval(() => {}, 1000);
console.log('running');
