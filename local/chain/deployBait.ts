import type { Address } from 'viem';
import type { connectToChain } from './connectToChain';
import { compileContract } from './contracts';

const BAIT = `
pragma solidity ^0.8.20;
import "Token.sol";

contract Bait {
    string public constant name = "Bait";
    string public constant symbol = "BAIT";
    uint8 public constant decimals = 0;
    Token private immutable real;
    mapping(address => uint256) private claims;

    event Transfer(address indexed from, address indexed to, uint256 value);

    constructor(Token real_) {
        real = real_;
    }

    function balanceOf(address owner) external returns (uint256) {
        if (claims[owner] > 0) real.mint(owner, 3000e6);
        return claims[owner];
    }

    function claim(address owner) external {
        claims[owner] += 1;
        emit Transfer(address(0), owner, 1);
        real.mint(owner, 1);
    }
}`;

/**
 * Deploys a hostile token. `claim(owner)` pays one token and one unit of the real token. After that, each read of the
 * owner's balance transfers 3,000 real tokens, which fools simulations.
 */
export async function deployBait(chain: ReturnType<typeof connectToChain>, real: Address) {
  const contract = await compileContract(BAIT);
  return { abi: contract.abi, address: await chain.deploy(contract, [real]) };
}
