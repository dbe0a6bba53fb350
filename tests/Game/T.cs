/*
 * Holds a single test with an empty body, which passes whenever it runs.
 */
namespace X;
public class T { [Fact] public void A() { } }
