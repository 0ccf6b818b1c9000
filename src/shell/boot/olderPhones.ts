/** Safari before 17.4 lacks it, and many iPhones stay there. Every menu asks for it as it opens. */
Element.prototype.checkVisibility ??= function () {
  return this.getClientRects().length > 0 && getComputedStyle(this).visibility === 'visible'
}
